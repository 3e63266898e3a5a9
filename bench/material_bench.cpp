// Another material for all walls of a room of 12, and taking it back.
#include "app/catalogue/records/material_json.h"
#include "app/catalogue/test_catalogue.h"
#include "app/commands/job_manager.h"
#include "app/editing/painting/wall_floor_material_controller.h"
#include "app/home/rooms/test_rooms.h"
#include "app/view/scenery.h"
#include "bench/ratios.h"

namespace {

// Times painting the walls of a cross-shaped room and undoing it, each with the frame that tells
// the display. Main builds the room, picks a face of one wall as the target and tries both
// materials once. Then it alternates between choosing brick and taking it back, and prints the
// best time of each as a share of a frame.
constexpr int ROUNDS = 200;
constexpr double SCREEN_FRAME = 1.0 / 60;

// The id is also the name that the check in main expects on the wall.
std::shared_ptr<app::MaterialJson> Material(const char* id) {
    auto material = std::make_shared<app::MaterialJson>();
    material->_id = id;
    material->low = app::MaterialLow{};
    return material;
}

}  // namespace

int main() {
    app::test::Home home;
    app::TestServer server;
    app::MakeScenery();
    app::Location& room = home.Build({{1.5f, 0, 0},
                                      {1.5f, 0, 1},
                                      {0, 0, 1},
                                      {0, 0, 3},
                                      {1.5f, 0, 3},
                                      {1.5f, 0, 4},
                                      {3.5f, 0, 4},
                                      {3.5f, 0, 3},
                                      {5, 0, 3},
                                      {5, 0, 1},
                                      {3.5f, 0, 1},
                                      {3.5f, 0, 0}});
    home.application.Frames(30);

    const auto controller = app::WallFloorMaterialController::Instance();
    const auto face = app::PaintedSurface::FaceOf(app::test::WallOf(room, 2), true);
    controller->SetTarget(face, true);
    const auto brick = Material("brick"), plaster = Material("plaster");
    // Used once before the timing, so that first-time work is done. The order matters: plaster
    // comes last and stays on the walls, so brick is a real change in the rounds below.
    for (const auto& one : {brick, plaster}) {
        controller->SetMaterial(one);
        home.application.Frames(3);
        // Ends with an error if the material doesn't arrive on the wall, as the times would then
        // say nothing.
        if (face.GetMaterial()->name != one->_id) return 1;
    }
    double choice = 1, undo = 1;
    for (int round = 0; round < ROUNDS; ++round) {
        // The task and one frame are timed together. Two more frames run after the clock is read,
        // so that what is left over doesn't fall into the next measurement.
        const auto frame = [&](const auto& task) {
            const double start = CpuSeconds();
            task();
            home.application.Frames();  // tells the display
            const double seconds = CpuSeconds() - start;
            home.application.Frames(2);
            return seconds;
        };
        choice = std::min(choice, frame([&] { controller->SetMaterial(brick); }));
        // Takes back the choice made just before, so that each round begins with plaster again.
        // Without it brick would be chosen over brick.
        undo = std::min(undo, frame([] { app::JobManager::Instance()->UndoJob(); }));
    }
    std::fprintf(stderr, "12 walls get a material in %.0f µs and lose it in %.0f µs\n", choice * 1e6,
                 undo * 1e6);
    PrintRatio("Another material for a room of 12 walls, share of a frame", choice / SCREEN_FRAME, 0.1);
    PrintRatio("Taking it back, share of a frame", undo / SCREEN_FRAME, 0.1);
}
