// Whether a corner can go, and how it goes. A corner of several rooms goes in all of them or in none.
#pragma once

#include "engine/object/object.h"

namespace app {

class VertexEntity;

class VertexRemovalAction {
public:
    explicit VertexRemovalAction(VertexEntity& vertex) : _vertexEntity(vertex) {}

    // The walls that meet there look alike, are shown and as high as the rooms, and four corners remain.
    bool CheckVisibility() const;
    bool CheckVertexPosition() const;  // the walls are in line
    void RemoveEntitiesImmediate();    // not as an edit

private:
    engine::Ref<VertexEntity> _vertexEntity;
};

}  // namespace app
