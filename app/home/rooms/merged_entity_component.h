// Joins an entity with those of other rooms at the same place: walls back to back, corners on one another.
// They are peers then. Peers follow from where things are; nothing of them is stored.
#pragma once

#include <vector>

#include "app/home/entity_component.h"

namespace app {

class MergedEntityComponent : public EntityComponent {
public:
    // Joins the entity anew, after whatever has changed about it.
    void Merge();
    // With all that its surroundings need for it.
    void MergeEntities();
    void UnmergeEntities();
    // Just the entity.
    void MergeEntity();
    void UnmergeEntity();
    void HandOverPeers(MergedEntityComponent& successor);  // which has taken the entity's place

    // The peers, in the order in which they came; all of the same kind.
    const std::vector<engine::Ref<MergedEntityComponent>>& GetEntities() const {
        return mergedEntitiesComponents;
    }

protected:
    // What the above do, each in one merge pass.
    virtual void JoinSurroundings() { Join(); }
    virtual void LeaveSurroundings() { Leave(); }
    virtual void Join() = 0;
    virtual void Leave();
    // Not with the other's peers, too: some of them may have moved since they joined it.
    void JoinWith(MergedEntityComponent& other);

private:
    void AddMergedEntity(MergedEntityComponent& mergedEntity);

    std::vector<engine::Ref<MergedEntityComponent>> mergedEntitiesComponents;
};

}  // namespace app
