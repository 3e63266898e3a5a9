// Joins an entity with those of other rooms at the same place, such as two walls back to back.
#pragma once

#include "app/scene/entity_component.h"

namespace app {

class MergedEntityComponent : public EntityComponent {
public:
    virtual void MergeEntities() = 0;
    virtual void UnmergeEntities() = 0;
};

}  // namespace app
