// Corners on one another; and a corner that lies on the wall of another room divides it, so that both have a
// wall there that can be merged.
#pragma once

#include "app/home/rooms/merged_entity_component.h"

namespace app {

class VertexEntity;
class WallEntity;

class VertexMergedEntityComponent : public MergedEntityComponent {
public:
    void OnCreated() override;

protected:
    void JoinSurroundings() override;  // also the walls that end here
    void LeaveSurroundings() override;
    void Join() override;

private:
    void DivideWalls();
    static void Divide(WallEntity& wall, const VertexEntity& corner);

    engine::Ref<VertexEntity> _vertex;
};

}  // namespace app
