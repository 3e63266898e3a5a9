// Makes walls, and the objects on stored walls.
#pragma once

#include <memory>

namespace app {

class VertexEntity;
class WallEntity;
class WallObject3dEntityBuilder;
struct WallData;

// One for each wall whose objects it makes: their materials may arrive later.
class WallEntityBuilder {
public:
    WallEntityBuilder();
    ~WallEntityBuilder();

    WallEntity& InstantiateWallEntity();
    WallEntity& InstantiateWallEntity(VertexEntity& startVertex, VertexEntity* endVertex = nullptr);
    void InstantiateWallObjects(WallEntity& wallEntity, const WallData& wallData);

private:
    std::unique_ptr<WallObject3dEntityBuilder> _wallObject3dEntityBuilder;
};

}  // namespace app
