// Two rooms side by side, things for their walls, and hands to move them with.
#pragma once

#include "app/commands/job_manager.h"
#include "app/core/texts/location_controller.h"
#include "app/editing/edition_manager.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/test_products.h"
#include "app/net/connection_control_management.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "headless/robot.h"

namespace app::test {

// Sets up a home of two rooms that meet at x 6, and gives tests what they need to hang products on
// its walls, look at them, and step back and forth through the history. The members are made
// before the constructor's body runs, so the rooms already stand when the texts, the request queue
// and the scenery are put in place. A test usually picks a view, hangs something with Hang, which
// waits until it shows, and then acts through `user` at points from OnScreen.
class WallObjectsTest : public ProductsTest {
protected:
    WallObjectsTest() {
        // A metre wide and high, and a tenth of that deep.
        const std::string box =
            "v -.5 0 -.05\nv .5 0 -.05\nv .5 0 .05\nv -.5 0 .05\nv -.5 1 -.05\nv .5 1 -.05\nv .5 1 .05\n"
            "v -.5 1 .05\nf 1 2 3 4\nf 1 5 6 2\nf 2 6 7 3\nf 3 7 8 4\nf 4 8 5 1\nf 8 7 6 5\n";
        // Stands on y 0 and is centred in x and z, so a product's place is the middle of its lower
        // edge.
        server.files["model"] = {box.begin(), box.end()};
        texts.ProcessCurrentLocations(
            "id,english\nHINT_23,It reaches beyond the wall\nHINT_24,It runs into another one\n"
            "HINT_25,It is too high\nHINT_34,It is placed\nHINT_46,The wall is divided there\n");
        // Set before the first frames run, so that requests made in them end up in a queue whose
        // sender does nothing.
        ConnectionControlManagement::Instance().SetRequestQueue(unsent);
        MakeScenery();
        EditionManager::Instance();
        home.application.Frames(2);
    }

    static bool IsOpening(std::string_view kind) { return kind == "puerta" || kind == "ventana"; }
    // Of a size in metres.
    std::shared_ptr<ObjectJson> Product(const char* kind, engine::Vector3 size) {
        // The counter gives each product an id of its own, so two of the same kind and size stay
        // apart. Doors and windows are filed under their own kind, other things under "pared".
        const auto product = AddProduct(std::to_string(++products), {IsOpening(kind) ? kind : "pared", kind});
        // Dimensions are in millimetres: a size of {0.9, 2, 0.1} becomes length 900, height 2000
        // and width 100.
        product->info.dimensions = product->info.newDimensions = {
            .height = size.y * 1000, .length = size.x * 1000, .width = size.z * 1000};
        return product;
    }
    // On the front of the wall, so far from its start.
    WallObject3dEntity& Hang(const char* kind, engine::Vector3 size, WallEntity& wall, float along,
                             float height) {
        const engine::Vector3 normal = wall.GetWallNormal(true);
        engine::Vector3 place = wall.m_startVertex->GetPosition() + wall.GetWallDirection() * along;
        // Openings stay on the wall's middle line, as they go through it; other things move out by
        // half its thickness, onto the front face.
        if (!IsOpening(kind)) place += normal * wall.halfWidth;
        place.y = height;
        auto& object = WallObject3dEntityBuilder().InstantiateAsset3dEntity(
            Product(kind, size), place, engine::Quaternion::LookRotation(-normal), wall);
        wall.GetWallAssets().AddObjectToWall(object);
        // Frames have to pass before the object shows; a test that went on at once might point at
        // nothing.
        home.application.Until([&] { return IsShown(object); });
        return object;
    }

    static engine::Vector2 OnScreen(engine::Vector3 point) {
        const engine::Vector3 place = engine::Camera::Main()->WorldToScreen(point);
        return {place.x, place.y};
    }
    static SceneCameraManager& Cameras() {
        return *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
    }
    // Over the corner of the near and the left walls.
    void LookAround() {
        Cameras().SetMode(Cameras().orbitController.get(), false, false);
        // Turned before the home is fitted into the picture, since what fits depends on the angle.
        Cameras().Pose().SetRotation(engine::Quaternion::Euler(36, 45, 0));
        Cameras().orbitController->ShowWholeHome();
        home.application.Frames(2);
    }
    // From the middle of the near wall of the first room, at eye level.
    void LookAtFarWall() {
        // Takes over the orbit mode from LookAround, then replaces its place and rotation.
        LookAround();
        Cameras().PlaceCamera({{3, 1.6f, 0.2f}, {}});
    }

    void Undo() {
        // Lets work that a gesture left for the next frames finish before the step is taken back.
        home.application.Frames(2);
        JobManager::Instance()->UndoJob();
        home.application.Frames(2);
    }
    void Redo() {
        JobManager::Instance()->RedoJob();
        home.application.Frames(2);
    }
    static size_t Steps() { return JobManager::Instance()->GetUndoActions().size(); }
    static size_t Openings(const WallEntity& wall) { return wall.GetWallAssets().GetOpenings().size(); }

    headless::Robot user{home.application};
    Location& room = home.Rectangle(0, 0, 6, 4);
    Location& neighbour = home.Rectangle(6, 0, 6, 4);
    // Declared after the rooms because they are looked up in `room`, and members are made in the
    // order of their declaration.
    WallEntity &left = WallOf(room, 0), &far = WallOf(room, 1), &shared = WallOf(room, 2);

private:
    RequestQueue unsent{1, [](RequestQueue::Task) {}};
    LocationController texts{[](auto) {}};
    int products = 0;
};

}  // namespace app::test
