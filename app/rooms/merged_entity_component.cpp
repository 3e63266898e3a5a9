/*
 * Keeps peer lists that mirror each other: if A lists B, B lists A. JoinWith adds both directions
 * and UnmergeEntity removes both.
 */
#include "app/rooms/merged_entity_component.h"

#include <algorithm>

#include "app/rooms/merge_pass.h"

namespace app {

using engine::Ref;

static bool Contains(const std::vector<Ref<MergedEntityComponent>>& list, const MergedEntityComponent& one) {
    return std::find(list.begin(), list.end(), &one) != list.end();
}

void MergedEntityComponent::Merge() {
    MergePass pass;
    // Old links go first, so a peer that no longer matches doesn't stay listed.
    UnmergeEntities();
    MergeEntities();
    pass.Finish();
}

void MergedEntityComponent::JoinWith(MergedEntityComponent& other) {
    AddMergedEntity(other);
    other.AddMergedEntity(*this);
}

void MergedEntityComponent::HandOverPeers(MergedEntityComponent& successor) {
    for (const auto& peer : mergedEntitiesComponents) {
        if (peer) successor.JoinWith(*peer);
    }
    UnmergeEntity();
}

void MergedEntityComponent::AddMergedEntity(MergedEntityComponent& mergedEntity) {
    // Refusing itself and duplicates lets HandOverPeers name a successor that is already a peer.
    if (this != &mergedEntity && !Contains(mergedEntitiesComponents, mergedEntity)) {
        mergedEntitiesComponents.push_back(mergedEntity);
    }
}

void MergedEntityComponent::UnmergeEntity() {
    // The own list is emptied before the peers are visited; peers that are gone are skipped.
    for (const auto& peer : std::exchange(mergedEntitiesComponents, {})) {
        if (peer) std::erase(peer->mergedEntitiesComponents, this);
    }
}

}  // namespace app
