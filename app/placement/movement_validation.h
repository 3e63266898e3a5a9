// Whether what is being dragged may stay where it is: asked in each step, and once more at the release.
#pragma once

#include "app/placement/construction_rules.h"

namespace app {

// Each answers the key of the hint that says what is wrong, or an empty one. The plan holds the step's
// outlines; neighbours are looked at, never the whole home.
class MovementValidation {
public:
    // With those inside it, which come along.
    static HintKey RoomDrag(const FloorPlan& plan, int room, std::span<const int> inside = {});
    // Corners at the same place are dragged together.
    static HintKey CornerDrag(const FloorPlan& plan, std::span<const PlanPlace> corners);
    // With the corners that are dragged along with the wall's start and end, its own ones first.
    static HintKey WallDrag(const FloorPlan& plan, std::span<const PlanPlace> starts,
                            std::span<const PlanPlace> ends);
    // One that is only in the plan so far.
    static HintKey NewRoom(const FloorPlan& plan, int room);
};

}  // namespace app
