// What selecting a part of the building shows and opens: a corner, a wall, a room.
#pragma once

#include "app/editing/picking/pickable_entity_component.h"

namespace app {

class WallEntity;
class VertexEntity;

// Circles by which corners are dragged, and the lengths of the walls that meet there.
class CornerMarks {
public:
    void Show(const VertexEntity& corner);
    void Hide();  // all of them, whatever has become of the walls since

private:
    std::vector<engine::Ref<const VertexEntity>> corners;
    std::vector<engine::Ref<WallEntity>> walls;
};

void StopTellingHowToDrag();

class VertexPickableEntityComponent final : public DefaultPickableEntityComponent {
public:
    void Pick2D(engine::SceneObject& picked) override;
    void UnPick2D(engine::SceneObject&) override { marks.Hide(); }

protected:
    void PickFunctionalities(engine::SceneObject& picked) override;

private:
    CornerMarks marks;
};

class WallPickableEntityComponent final : public PickableEntityComponent {
public:
    void Pick2D(engine::SceneObject& picked) override;
    void UnPick2D(engine::SceneObject&) override { marks.Hide(); }
    void Pick3D(engine::SceneObject& picked) override;  // only its faces

private:
    CornerMarks marks;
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
