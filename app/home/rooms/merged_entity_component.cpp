/*
 * Keeps lists of peers that name each other. The public calls wrap the virtual steps for joining
 * and leaving in a merge pass; joining writes both lists, and leaving clears the entity out of
 * both.
 */
#include "app/home/rooms/merged_entity_component.h"

#include "app/home/joining/merge_pass.h"
#include "app/home/reference_list.h"

namespace app {

void MergedEntityComponent::Merge() {
    MergePass::Instance().Run([this] {
        // Leaving first drops peers that no longer fit; joining alone would only add to the old
        // ones.
        LeaveSurroundings();
        JoinSurroundings();
    });
}

void MergedEntityComponent::MergeEntities() {
    MergePass::Instance().Run([this] { JoinSurroundings(); });
}

void MergedEntityComponent::UnmergeEntities() {
    MergePass::Instance().Run([this] { LeaveSurroundings(); });
}

void MergedEntityComponent::MergeEntity() {
    MergePass::Instance().Run([this] { Join(); });
}

void MergedEntityComponent::UnmergeEntity() {
    MergePass::Instance().Run([this] { Leave(); });
}

void MergedEntityComponent::JoinWith(MergedEntityComponent& other) {
    AddMergedEntity(other);
    other.AddMergedEntity(*this);
}

void MergedEntityComponent::HandOverPeers(MergedEntityComponent& successor) {
    for (const auto& peer : mergedEntitiesComponents) {
        if (peer) successor.JoinWith(*peer);
    }
    // Only after the loop, since leaving empties the list that it walks.
    UnmergeEntity();
}

void MergedEntityComponent::AddMergedEntity(MergedEntityComponent& mergedEntity) {
    if (this != &mergedEntity) AddOnce(mergedEntitiesComponents, mergedEntity);
}

void MergedEntityComponent::Leave() {
    // The own list is emptied first and the old one walked. Peers that are gone read as null and
    // are skipped.
    for (const auto& peer : std::exchange(mergedEntitiesComponents, {})) {
        if (peer) std::erase(peer->mergedEntitiesComponents, this);
    }
}

}  // namespace app
