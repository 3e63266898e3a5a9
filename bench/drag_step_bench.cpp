// A step of dragging a room of 12 corners into a gap of the home: snapping and rules, among 12 and 60 rooms.
#include <cstdlib>

#include "app/placement/movement_validation.h"
#include "app/placement/snap_controller.h"
#include "bench/ratios.h"

namespace {

using engine::Vector3;

constexpr int FEW_ROOMS = 12, MANY_ROOMS = 60, ROUNDS = 300, STEPS = 20;
constexpr float WIDTH = 5, DEPTH = 4;
constexpr double SCREEN_FRAME = 1.0 / 60;

const std::vector<Vector3> CROSS{{1.5f, 0, 0}, {1.5f, 0, 1}, {0, 0, 1},    {0, 0, 3},
                                 {1.5f, 0, 3}, {1.5f, 0, 4}, {3.5f, 0, 4}, {3.5f, 0, 3},
                                 {5, 0, 3},    {5, 0, 1},    {3.5f, 0, 1}, {3.5f, 0, 0}};

// The cells of a grid around the gap, the nearest first: small and large homes have the same neighbours
// there.
std::vector<Vector3> PlacesAroundGap(int count) {
    std::vector<Vector3> places;
    for (int x = -5; x <= 5; ++x) {
        for (int z = -5; z <= 5; ++z) {
            if (x != 0 || z != 0)
                places.push_back({WIDTH * static_cast<float>(x), 0, DEPTH * static_cast<float>(z)});
        }
    }
    std::stable_sort(places.begin(), places.end(),
                     [](Vector3 a, Vector3 b) { return a.LengthSquared() < b.LengthSquared(); });
    places.resize(static_cast<size_t>(count));
    return places;
}

class Drag {
public:
    explicit Drag(int rooms) {
        for (const Vector3 at : PlacesAroundGap(rooms)) {
            plan.Add(app::RoomOutline(
                {at, at + Vector3{0, 0, DEPTH}, at + Vector3{WIDTH, 0, DEPTH}, at + Vector3{WIDTH, 0, 0}}));
        }
        room = plan.Add(app::RoomOutline(CROSS));
        std::vector<app::PlanPlace> dragged;
        for (int corner = 0; corner < plan.Room(room).Count(); ++corner) dragged.push_back({room, corner});
        snap.emplace(plan, dragged);
    }

    void Step(Vector3 pointer) {
        std::vector<Vector3> corners = CROSS;
        for (Vector3& corner : corners) corner += pointer;
        const Vector3 offset = snap->SnapRoom(corners).offset;
        for (Vector3& corner : corners) corner += offset;
        plan.Reshape(room, corners);
        // It fits, so no rule is left out.
        if (!app::MovementValidation::RoomDrag(plan, room).empty()) std::abort();
    }
    void Steps() {
        for (int step = 0; step < STEPS; ++step) Step({0.004f * static_cast<float>(step), 0, 0});
    }

private:
    app::FloorPlan plan;
    int room = 0;
    std::optional<app::SnapController> snap;
};

}  // namespace

int main() {
    Drag amongFew(FEW_ROOMS), amongMany(MANY_ROOMS);
    const auto [few, many] = BestSeconds(
        ROUNDS, [&] { amongFew.Steps(); }, [&] { amongMany.Steps(); });
    std::fprintf(stderr, "A step takes %.1f µs among %d rooms, %.1f µs among %d\n", few / STEPS * 1e6,
                 FEW_ROOMS, many / STEPS * 1e6, MANY_ROOMS);
    PrintRatio("Snapping and judging a room of 12 corners, share of a frame", many / STEPS / SCREEN_FRAME,
               0.05);
    PrintRatio("The same among 60 rooms against 12", many / few, 1.2);
}
