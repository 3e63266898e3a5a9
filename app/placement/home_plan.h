// The home's plan as a drag begins, and whose corners and walls it shows.
#pragma once

#include "app/placement/floor_plan.h"
#include "engine/object/object.h"

namespace app {

class Location;
class SceneHierarchyIterator;
class VertexEntity;
class WallEntity;

class HomePlan {
public:
    explicit HomePlan(const SceneHierarchyIterator& home);

    FloorPlan outlines;

    int RoomOf(const Location& room) const;
    PlanPlace PlaceOf(const VertexEntity& corner) const;
    const engine::Ref<WallEntity>& WallAt(PlanPlace place) const;

private:
    void Add(Location& room);

    std::vector<engine::Ref<Location>> rooms;
    std::vector<std::vector<engine::Ref<WallEntity>>> walls;  // of each room, along its outline
};

}  // namespace app
