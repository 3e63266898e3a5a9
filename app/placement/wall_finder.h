// Which wall a pointer means, and which side of it: for whatever is carried or dragged onto walls.
#pragma once

#include <optional>
#include <span>

#include "app/placement/home_plan.h"
#include "app/placement/snap_controller.h"

namespace app {

struct WallSpot {
    engine::Ref<WallEntity> wall;
    bool isFrontFace = true;
    engine::Vector3 position;  // in the wall's middle, before the pointer

    // The place on the floor from where something with these corners, seen from there, touches the face.
    engine::Vector3 FootFor(std::span<const engine::Vector3> corners) const;
    bool IsOutdoors() const;  // on the outer face of the home, where nobody finds what hangs there
};

// Knows the walls as they are when it is made. Answers none that the user has hidden.
class WallFinder {
public:
    explicit WallFinder(const SceneHierarchyIterator& home) : home(home), walls(this->home.outlines) {}

    // The nearest one, seen from above. `isIndoors`: on an outer wall its inner face, unless the point is
    // clearly outside.
    std::optional<WallSpot> InPlan(engine::Vector3 point, bool isIndoors = false) const;
    // The one that is seen there, be it through a door. What the camera looks through can't be meant, except
    // for `own`.
    std::optional<WallSpot> InView(const engine::Ray& ray, const WallEntity* own = nullptr) const;
    // Where something with these corners, seen from there, belongs that is let go outside the home, but so
    // near to an outer wall that people may mean the wall: before it. One that is looked through is also
    // meant where it would be seen.
    std::optional<engine::Vector3> FootIndoors(engine::Vector3 place,
                                               std::span<const engine::Vector3> corners) const;
    // On each wall that isn't looked through, the spot next to a point on the floor that has so much wall on
    // both sides; the nearest first.
    std::vector<WallSpot> Around(engine::Vector3 point, float space) const;

private:
    HomePlan home;
    SnapController walls;
};

}  // namespace app
