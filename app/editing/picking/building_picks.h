// What selecting a part of the building shows and opens: a corner, a wall, a room.
#pragma once

#include "app/editing/picking/pickable_entity_component.h"

namespace app {

class VertexPickableEntityComponent final : public DefaultPickableEntityComponent {
public:
    void Pick2D(engine::SceneObject& picked) override;
    void UnPick2D(engine::SceneObject& picked) override;

protected:
    void PickFunctionalities(engine::SceneObject& picked) override;
};

class WallPickableEntityComponent final : public PickableEntityComponent {
public:
    void Pick2D(engine::SceneObject& picked) override;
    void UnPick2D(engine::SceneObject& picked) override;
    void Pick3D(engine::SceneObject& picked) override;  // only its faces
};

class RoomEntityPickableComponent final : public PickableEntityComponent {
public:
    void Pick2D(engine::SceneObject& picked) override;
    void UnPick2D(engine::SceneObject& picked) override;
    void Pick3D(engine::SceneObject& picked) override;
    void UnPick3D(engine::SceneObject& picked) override { UnPick2D(picked); }

private:
    void ShowFloor();
};

}  // namespace app
