/*
 * Hangs objects on the walls of a test home and reads the texts of the measuring lines found in
 * the scene. The cases cover the lengths in both views, labels on a narrow screen, and lines that
 * follow a drag and its undoing. Expected texts are compared in order: to the wall's start, to its
 * end, then down to the floor.
 */
#include "app/editing/dragging/wall_object_transform_controller.h"
#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/placement/test_wall_objects.h"
#include "app/view/cameras/pan_camera_controller.h"

namespace app::test {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class WallObjectDistancesTest : public WallObjectsTest {
protected:
    // Relies on FindAll leaving out hidden lines: DeleteLines only hides them, and yet the list is
    // expected to be empty afterwards.
    static std::vector<std::string> Lengths() {
        std::vector<std::string> lengths;
        for (const MeasuringLine* line : engine::Scene::FindAll<MeasuringLine>())
            lengths.push_back(line->Text());
        return lengths;
    }
};

TEST_F(WallObjectDistancesTest, TellHowFarAnObjectIsFromTheEndsOfItsWallAndFromTheFloor) {
    auto& window = Hang("ventana", {1, 1, 0.1f}, far, 2, 1);
    auto& distances = *ObjectWallDistanceController::Instance();
    distances.SetWallAssetDistances2D(window);
    // The window is 1 wide with its middle at 2, so its edges are at 1.5 and 2.5. The lengths
    // follow from a wall that is free from 0.05 to 5.95.
    EXPECT_THAT(Lengths(), ElementsAre("1,45 m", "3,45 m"));
    distances.SetWallAssetDistances3D(window);
    // The plan's two lines must be gone by now, or there would be five texts. The third is the
    // height at which the window hangs.
    EXPECT_THAT(Lengths(), ElementsAre("1,45 m", "3,45 m", "1,00 m"));
    distances.SetWallAssetDistances3D(Hang("puerta", {1, 2, 0.1f}, far, 4, 0));
    // The edges of the door are at 3.5 and 4.5, so the two lengths swap. It stands at height 0 and
    // has no third line.
    EXPECT_THAT(Lengths(), ElementsAre("3,45 m", "1,45 m"));
    distances.DeleteLines();
    EXPECT_THAT(Lengths(), IsEmpty());
}

TEST_F(WallObjectDistancesTest, AreReadAtTheEdgeOfAPhone) {
    home.application.display.shape.size = {390, 844};
    auto& window = Hang("ventana", {1, 1, 0.1f}, left, 2, 1);
    // The casts give both controllers one pointer type, without which the list couldn't be
    // deduced.
    for (CameraBaseState* view : {static_cast<CameraBaseState*>(Cameras().panController.get()),
                                  static_cast<CameraBaseState*>(Cameras().orbitController.get())}) {
        Cameras().SetMode(view, false, false);
        Cameras().ResetCamera();
        // The plan's lines are placed by the scale of the camera, so the new view has to be
        // running before anything is measured.
        home.application.Frames(2);
        view->IsPlan() ? ObjectWallDistanceController::Instance()->SetWallAssetDistances2D(window)
                       : ObjectWallDistanceController::Instance()->SetWallAssetDistances3D(window);
        home.application.Frames(2);
        for (const MeasuringLine* line : engine::Scene::FindAll<MeasuringLine>()) {
            const auto& label = *line->Owner().GetBelow<MeasureLabel>();
            // The label's middle and half its width give its two edges, which must stay within 0
            // and 390 with half a unit to spare.
            const float middle = OnScreen(label.Pose().Position()).x, half = label.Size().x / 2;
            EXPECT_GT(middle - half, -0.5f) << line->Text() << (view->IsPlan() ? ", plan" : "");
            EXPECT_LT(middle + half, 390.5f) << line->Text() << (view->IsPlan() ? ", plan" : "");
        }
    }
}

TEST_F(WallObjectDistancesTest, FollowADragAndItsUndoing) {
    auto& picture = Hang("cuadros", {1, 1, 0.1f}, far, 2, 1);
    WallObjectTransformController::Instance()->SetSelectedObject(picture);
    user.Hold(OnScreen({2, 0, 3.9f}), 0.1);
    user.MoveTo(OnScreen({3, 0, 3.9f}));
    // Read while the pointer is still down, so the lines must follow during the drag. With its
    // middle at 3 the picture is equally far from both ends.
    EXPECT_THAT(Lengths(), ElementsAre("2,45 m", "2,45 m"));
    user.Release();
    Undo();
    // Nothing is selected anew after undoing: the lines have to return to the old lengths by
    // themselves.
    EXPECT_THAT(Lengths(), ElementsAre("1,45 m", "3,45 m"));
}

}  // namespace
}  // namespace app::test
