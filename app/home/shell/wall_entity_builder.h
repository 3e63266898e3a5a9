// Makes walls, and the objects on stored walls.
#pragma once

namespace app {

class VertexEntity;
class WallEntity;
struct WallData;

class WallEntityBuilder {
public:
    WallEntity& InstantiateWallEntity();
    WallEntity& InstantiateWallEntity(VertexEntity& startVertex, VertexEntity* endVertex = nullptr);
    void InstantiateWallObjects(WallEntity& wallEntity, const WallData& wallData);
};

}  // namespace app
