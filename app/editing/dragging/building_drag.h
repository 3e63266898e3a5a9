// Corners on their way through the plan, with all that depends on them: lines and lengths of walls, floors,
// and what stands in the rooms and hangs on the walls. The building itself is put together again at the end.
#pragma once

#include "app/commands/job_command.h"
#include "app/commands/moving/building_state.h"
#include "app/placement/home_plan.h"
#include "app/placement/snap_controller.h"

namespace app {

class BuildingDrag {
public:
    using Corners = std::vector<engine::Ref<VertexEntity>>;

    // A room whose corners are all among them takes along what stands in it.
    explicit BuildingDrag(Corners corners, BuildingState before = BuildingState());

    // --- Of the corners, in their order ---
    const std::vector<PlanPlace>& Places() const { return places; }
    const std::vector<engine::Vector3>& Origins() const { return origins; }  // where they were at first
    const std::vector<engine::Vector3>& Positions() const { return positions; }
    void MoveTo(std::vector<engine::Vector3> newPositions);

    const SnapController& Snap() const { return *snap; }
    const FloorPlan& Outlines() const { return plan->outlines; }  // as they are in this step
    int NumberOf(const Location& room) const { return plan->RoomOf(room); }
    void ShowWhether(bool isAllowed);

    // --- One of these ends it ---
    void GoBack();
    JobCommand Finish();

private:
    struct Passenger {
        PlacedThing thing;
        Placement origin;
    };
    // Keeps its distance to the end of its wall that stays where it is, or else to the start.
    struct WallPassenger : Passenger {
        engine::Ref<WallEntity> wall;
        bool isFromEnd;
        engine::Vector3 way;  // of the wall, at first
        float along, beside;
        void Follow() const;
    };

    void TakeAlong(WallEntity& wall, PlacedThing thing);
    void TakeAlongObjects(Location& room);
    void Lift(Location& room) const;
    void ShowLengths();
    void DrawLines() const;
    void End() const;

    const BuildingState before;
    const Corners corners;
    BuildingSite site;
    std::vector<engine::Ref<WallEntity>> walls;     // all at the corners
    std::vector<engine::Ref<WallEntity>> measured;  // those that show their length for now
    std::vector<Passenger> passengers;
    std::vector<WallPassenger> onWalls;

    std::optional<HomePlan> plan;
    std::optional<SnapController> snap;
    std::vector<PlanPlace> places;
    std::vector<engine::Vector3> origins, positions;
    std::vector<engine::Color> lineColors;  // of the walls, while they show that they may not be there
};

}  // namespace app
