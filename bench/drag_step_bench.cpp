// A step of dragging a wall, a corner and a room of 12 corners in a furnished home: snapping, rules and
// everything that moves along, among 12 and 60 rooms.
#include "app/editing/dragging/movable_entity_component.h"
#include "app/home/objects/object_3d_entity_builder.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/view/scenery.h"
#include "bench/ratios.h"

namespace {

using engine::Vector3;

// Times dragging in homes of two sizes and prints how long a step takes and how much the larger
// home adds to it. Measure builds a home around a cross-shaped room and returns four times in
// seconds: dragging a wall, a corner and the room, and undoing a move of the room. Main runs it in
// turns for few and many rooms, keeps the best times and the ratios of neighbouring runs, and
// reads the four results by their index, so their order matters.
constexpr int FEW_ROOMS = 12, MANY_ROOMS = 60, HOMES = 7, ROUNDS = 20, STEPS = 10, OBJECTS_IN_ROOM = 25;
constexpr float WIDTH = 5, DEPTH = 4;
constexpr double SCREEN_FRAME = 1.0 / 60;

// The corners in order around a cross that just fits into a cell of 5 by 4, so neighbours in the
// grid touch its arms.
const std::vector<Vector3> CROSS{{1.5f, 0, 0}, {1.5f, 0, 1}, {0, 0, 1},    {0, 0, 3},
                                 {1.5f, 0, 3}, {1.5f, 0, 4}, {3.5f, 0, 4}, {3.5f, 0, 3},
                                 {5, 0, 3},    {5, 0, 1},    {3.5f, 0, 1}, {3.5f, 0, 0}};

// The cells of a grid around the gap, the nearest first: small and large homes have the same neighbours
// there.
std::vector<Vector3> PlacesAroundGap(int count) {
    std::vector<Vector3> places;
    for (int x = -5; x <= 5; ++x) {
        for (int z = -5; z <= 5; ++z) {
            // The middle cell belongs to the cross.
            if (x != 0 || z != 0)
                places.push_back({WIDTH * static_cast<float>(x), 0, DEPTH * static_cast<float>(z)});
        }
    }
    // Stable, so that cells equally far away keep their order and the places of the small home are
    // the first ones of the large home.
    std::stable_sort(places.begin(), places.end(),
                     [](Vector3 a, Vector3 b) { return a.LengthSquared() < b.LengthSquared(); });
    // There are 11 * 11 - 1 = 120 cells; a larger count would add places at the origin, on top of
    // the cross.
    places.resize(static_cast<size_t>(count));
    return places;
}

void Furnish(Vector3 corner) {
    const auto chair = app::test::Product("objeto", 100, 100, 100);
    for (int i = 0; i < OBJECTS_IN_ROOM; ++i) {
        // Five rows of five, which fit into the upright bar of the cross: i = 7 stands at (2.2, 0,
        // 1.4) from the corner.
        const Vector3 place{1.6f + 0.3f * static_cast<float>(i % 5), 0,
                            1.1f + 0.3f * static_cast<float>(i / 5)};
        app::Object3dEntityBuilder().InstantiateAsset3dEntity(chair, corner + place, {});
    }
}

// The best time of a step, the display being told included.
std::array<double, 4> Measure(int rooms) {
    app::test::Home home;
    app::MakeScenery();
    const engine::Ref room(home.Build(CROSS));
    Furnish({});
    for (const Vector3 place : PlacesAroundGap(rooms - 1)) {
        home.Rectangle(place.x, place.z, WIDTH, DEPTH);
        Furnish(place);
    }
    // Lets the new home settle, so that the work of building it isn't timed with the first step.
    home.application.Frames(30);

    app::WallEntity& wall = app::test::WallOf(*room, 2);
    const auto measure = [&](app::Entity& entity, Vector3 press, Vector3 way) {
        auto& movement = *entity.GetEntityComponent<app::MovableEntityComponent>();
        movement.Movement2DStart(press);
        const auto steps = [&] {
            for (int step = 1; step <= STEPS; ++step) {
                // Steps are counted from the press, not from the last place: the wall ends 0.3
                // away after ten, and the next round begins again at 0.03.
                movement.Movement2DUpdate(press + way * static_cast<float>(step));
                home.application.Frames();
            }
        };
        const double best = BestSeconds(ROUNDS, steps)[0] / STEPS;
        // The next measurement uses the same home, so this drag must not leave anything moved.
        movement.ReturnToOriginalPosition();
        return best;
    };
    // The largest edit: the room changes its place, with all that stands in it.
    const auto undo = [&] {
        auto& movement = *room->GetEntityComponent<app::MovableEntityComponent>();
        movement.Movement2DStart({2, 0, 2});
        movement.Movement2DUpdate({2.5f, 0, 2.4f});
        const app::JobCommand edit = movement.GetEndMovementCommand();
        edit->Execute();
        // About 1.7 seconds, the most that can be reported.
        double best = SCREEN_FRAME * 100;
        for (int round = 0; round < 10; ++round) {
            // Undo alone is timed. Redo follows outside the timing, so that the next round has a
            // move to take back again.
            best = std::min(best, BestSeconds(1, [&] { edit->Undo(); })[0]);
            edit->Redo();
        }
        edit->Undo();
        return best;
    };
    // Values in braces are worked out from left to right, so the drags run one after another and
    // the undo comes last.
    return {measure(wall, {0, 0, 2}, {0.03f, 0, 0}),
            measure(*wall.m_startVertex, wall.m_startVertex->GetPosition(), {0.03f, 0, 0.02f}),
            measure(*room, {2, 0, 2}, {0.05f, 0, 0.04f}), undo()};
}

}  // namespace

int main() {
    // In turns: a machine may be twice as fast for a moment.
    std::array<double, 4> few, many;
    std::array<std::vector<double>, 4> ratios;
    few.fill(1);
    many.fill(1);
    for (int home = 0; home < HOMES; ++home) {
        const auto small = Measure(FEW_ROOMS), large = Measure(MANY_ROOMS);
        for (size_t i = 0; i < few.size(); ++i) {
            few[i] = std::min(few[i], small[i]);
            many[i] = std::min(many[i], large[i]);
            // Both times come from runs right after one another, so a slow spell of the machine
            // tends to touch both. The median then drops the odd pair.
            ratios[i].push_back(large[i] / small[i]);
        }
    }
    const char* names[] = {"wall", "corner", "room of 12 corners"};
    // There are three names for four results: the undo, at index 3, is printed on its own below.
    for (size_t i = 0; i < std::size(names); ++i) {
        const std::string what = std::string("Dragging a ") + names[i];
        std::fprintf(stderr, "%s: a step takes %.0f µs among %d rooms, %.0f µs among %d\n", what.c_str(),
                     few[i] * 1e6, FEW_ROOMS, many[i] * 1e6, MANY_ROOMS);
        PrintRatio(what + ", share of a frame", few[i] / SCREEN_FRAME, 0.1);
        // The 60 and 12 in the text are written by hand and have to change together with
        // MANY_ROOMS and FEW_ROOMS.
        PrintRatio("The same among 60 rooms against 12", Median(ratios[i]), 1.2);
    }
    PrintRatio("Undoing the move of a furnished room among 60, share of a frame", many[3] / SCREEN_FRAME, 1);
}
