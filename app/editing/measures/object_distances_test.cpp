/*
 * Checks the distances that ObjectWallDistanceController shows from an object to the walls of a
 * room of 5 by 4 m. Each test places a product, hands it to the controller and compares the texts
 * of the lines, order included. After a move a frame has to run before the lines are expected to
 * follow.
 */
#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/test_products.h"
#include "engine/object/scene.h"

namespace app::test {
namespace {

using engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

class ObjectDistancesTest : public ProductsTest {
protected:
    // What the shown lines say.
    static std::vector<std::string> Figures() {
        std::vector<std::string> figures;
        for (const MeasuringLine* line : engine::Scene::FindAll<MeasuringLine>())
            figures.push_back(line->Text());
        return figures;
    }
};

TEST_F(ObjectDistancesTest, LinesLeadFromAnObjectToTheWallsOfItsRoom) {
    home.Rectangle(0, 0, 5, 4);
    Object3dEntity& cupboard = Place(AddProduct("cupboard", {"objeto"}), {2, 0, 2});
    const auto lines = ObjectWallDistanceController::Instance();
    lines->SetAssetDistances(cupboard);
    // The numbers fit a cupboard 1 m wide and 0.5 m deep, and walls that reach 0.05 m into the
    // room: left 2 - 0.5 - 0.05 = 1.45, far 4 - 2 - 0.25 - 0.05 = 1.70.
    EXPECT_THAT(Figures(), ElementsAre("1,45 m", "1,70 m", "2,45 m", "1,70 m")) << "left, far, right, near";

    cupboard.Pose().SetPosition({0.56f, 0, 2});
    home.application.Frames();
    // The same sum leaves 0.56 - 0.5 - 0.05 = 0.01 m on the left, which has to read as nothing.
    EXPECT_THAT(Figures(), ElementsAre("0,00 m", "1,70 m", "3,89 m", "1,70 m")) << "but for a baseboard";

    cupboard.Pose().SetPosition({0.2f, 0, 2});
    home.application.Frames();
    // One side in a wall takes away all four lines, not just its own.
    EXPECT_THAT(Figures(), IsEmpty()) << "in the wall";

    cupboard.Pose().SetPosition({2, 0, 2});
    lines->isEnabled = false;
    home.application.Frames();
    EXPECT_THAT(Figures(), IsEmpty());
    lines->SetAssetDistances();
    // No frame runs in between: the call itself has to bring the lines back.
    EXPECT_EQ(Figures().size(), 4u);
    lines->DeleteLines();
    home.application.Frames();
    EXPECT_THAT(Figures(), IsEmpty());
}

TEST_F(ObjectDistancesTest, LinesBeginWhereAnObjectReachesOutFarthest) {
    home.Rectangle(0, 0, 5, 4);
    // A foot 0.2 m square on the floor, and a top of 1 by 0.5 m at a height of 0.8 m.
    const std::string file =
        "v -.1 0 -.1\nv .1 0 -.1\nv .1 0 .1\nv -.1 0 .1\nv -.5 .8 -.25\nv .5 .8 -.25\nv .5 .8 .25\nv -.5 .8 "
        ".25\nf 1 2 3 4\nf 8 7 6 5\n";
    server.files["table on one leg"] = {file.begin(), file.end()};
    const auto table = AddProduct("table", {"objeto"});
    table->low.model3D_id = "table on one leg";
    ObjectWallDistanceController::Instance()->SetAssetDistances(Place(table, {0.75f, 0, 2}));
    // Measured from the top: 0.75 - 0.5 - 0.05 = 0.20 on the left. From the foot it would be 0.60.
    EXPECT_THAT(Figures(), ElementsAre("0,20 m", "1,70 m", "3,70 m", "1,70 m"));
}

}  // namespace
}  // namespace app::test
