// A step of dragging a wall with a door and a window: it and its neighbours are built anew, alone in the home
// and among 60 other rooms.
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/rooms/test_rooms.h"
#include "bench/ratios.h"

namespace {

constexpr int OTHER_ROOMS = 60, ROUNDS = 200;
constexpr float WIDTH = 5, DEPTH = 4;
constexpr double SCREEN_FRAME = 1.0 / 60;

double MeasureRebuild(int otherRooms) {
    app::test::Home home;
    const auto room = engine::Ref(home.Rectangle(0, 0, WIDTH, DEPTH));
    for (int i = 1; i <= otherRooms; ++i) {
        home.Rectangle(static_cast<float>(i % 8) * WIDTH, static_cast<float>(i / 8) * DEPTH, WIDTH, DEPTH);
    }
    app::WallEntity& wall = app::test::WallOf(*room, 3);
    app::test::Hang(app::test::Product("puerta", 800, 2100, 100), wall, {1, 0, 0});
    app::test::Hang(app::test::Product("ventana", 1200, 1000, 100), wall, {3, 0.9f, 0});
    auto& merging = *wall.GetEntityComponent<app::WallMergedEntityComponent>();
    home.application.Frames(10);

    double best = 1;
    for (int round = 0; round < ROUNDS; ++round) {
        const engine::Vector3 step{0, 0, round % 2 ? 0.1f : -0.1f};
        const double start = CpuSeconds();
        merging.UnmergeEntities();
        const std::vector<engine::Ref<app::VertexEntity>> ends{wall.m_startVertex, wall.m_endVertex};
        for (const auto& end : ends) {
            end->MoveVertex(end->GetPosition() + step);
            for (const auto& neighbour : end->GetAttachedWalls()) {
                if (neighbour != &wall) neighbour->ReBuildWall();
            }
        }
        wall.ReBuildWall();
        merging.MergeEntities();
        home.application.Frames();  // tells the display
        best = std::min(best, CpuSeconds() - start);
    }
    return best;
}

}  // namespace

int main() {
    const double alone = MeasureRebuild(0), among = MeasureRebuild(OTHER_ROOMS);
    std::fprintf(stderr, "A wall and its neighbours are built anew in %.0f µs, among %d rooms in %.0f µs\n",
                 alone * 1e6, OTHER_ROOMS, among * 1e6);
    PrintRatio("Wall with two openings and its neighbours, share of a frame", alone / SCREEN_FRAME, 0.1);
    PrintRatio("The same among 60 other rooms, share of a frame", among / SCREEN_FRAME, 0.1);
}
