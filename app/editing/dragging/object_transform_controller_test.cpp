#include "app/editing/dragging/object_transform_controller.h"

#include <fmt/format.h>

#include "app/commands/job_manager.h"
#include "app/editing/actions/entity_popup_scene_buttons_controller.h"
#include "app/editing/dragging/object_collision_controller.h"
#include "app/editing/dragging/rotate_gizmo_controller.h"
#include "app/editing/edition_manager.h"
#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/records/molding_data.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/test_products.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/ui/build.h"
#include "headless/robot.h"

namespace app::test {
namespace {

using engine::Vector2;
using engine::Vector3;

// A room, six metres long and four deep, with things a metre long, two high and half a metre deep.
class ObjectDragTest : public ProductsTest {
protected:
    ObjectDragTest() {
        MakeScenery();
        EditionManager::Instance();
        home.application.Frames(2);
        home.Rectangle(0, 0, 6, 4);
    }

    void Look(bool inPlan) {
        auto& cameras = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
        if (inPlan) {
            cameras.SetMode(cameras.panController.get(), false, false);
        } else {
            cameras.SetMode(cameras.orbitController.get(), false, false);
        }
        home.application.Frames(2);
    }
    Object3dEntity& PlaceAndSelect(const std::shared_ptr<ObjectJson>& product, Vector3 position) {
        Object3dEntity& object = Place(product, position);
        home.application.Until([&] { return IsShown(object); });
        ObjectTransformController::Instance()->SetSelectedObject(object);
        return object;
    }
    static Vector2 OnScreen(Vector3 point) {
        const Vector3 place = engine::Camera::Main()->WorldToScreen(point);
        return {place.x, place.y};
    }
    // Takes hold of its top and drags that way until the object itself would be over the place.
    void DragTo(Object3dEntity& object, Vector3 place) {
        const Vector3 start = object.Pose().Position();
        const Vector2 grip = OnScreen(start + Vector3::Up() * 2);
        user.Drag(grip, grip + OnScreen(place) - OnScreen(start));
    }
    std::shared_ptr<ObjectJson> AddBox(const char* name, Vector3 size) {
        const auto product = AddProduct(name, {"objeto"});
        std::string file;
        for (const float y : {0.0f, size.y}) {
            for (const auto [x, z] : {Vector2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}})
                file += fmt::format("v {} {} {}\n", x * size.x / 2, y, z * size.z / 2);
        }
        file += "f 1 2 3 4\nf 1 5 6 2\nf 2 6 7 3\nf 3 7 8 4\nf 4 8 5 1\nf 8 7 6 5\n";
        server.files[name] = {file.begin(), file.end()};
        product->low.model3D_id = name;
        return product;
    }
    void Undo() {
        home.application.Frames(2);
        JobManager::Instance()->UndoJob();
        home.application.Frames(2);
    }
    static size_t Steps() { return JobManager::Instance()->GetUndoActions().size(); }

    headless::Robot user{home.application};
};

MATCHER_P(IsNear, place, "") {
    return Vector3::Distance(arg, place) < 0.005f;
}

TEST_F(ObjectDragTest, FurnitureFollowsTheHandAndFallsAgainstWalls) {
    struct Case {
        const char* what;
        Vector3 to, expected;
    };
    const std::vector<Case> cases{
        {"into the room", {4, 0, 2.5f}, {4, 0, 2.5f}},
        {"near a wall", {0.69f, 0, 2}, {0.56f, 0, 2}},
        {"not near enough", {0.72f, 0, 2}, {0.72f, 0, 2}},
        {"a little into the wall", {0.4f, 0, 2}, {0.56f, 0, 2}},
        {"into a corner", {0.6f, 0, 3.65f}, {0.56f, 0, 3.69f}},
        {"to a wall without a baseboard", {5.3f, 0, 2}, {5.45f, 0, 2}},
        {"onto the ground outside", {3, 0, -2}, {3, 0, -2}},
    };
    const auto cupboard = AddProduct("cupboard", {"objeto"});
    WallOf(**Home::Scene().GetLocations().ToList().begin(), 2)
        .GetWallMoldings()
        ->SetMoldingId({MoldingKind::Baseboard, true}, MoldingsId::none);
    for (const bool inPlan : {true, false}) {
        Look(inPlan);
        for (const Case& one : cases) {
            user.isPageSlow = !user.isPageSlow;  // which changes nothing
            const Vector3 start{3, 0, 2};
            Object3dEntity& object = PlaceAndSelect(cupboard, start);
            const size_t before = Steps();
            DragTo(object, one.to);
            EXPECT_THAT(object.Pose().Position(), IsNear(one.expected))
                << one.what << (inPlan ? ", plan" : "");
            EXPECT_EQ(Steps(), before + 1);
            Undo();
            EXPECT_THAT(object.Pose().Position(), IsNear(start));
            object.DestroyMe();
        }
    }
}

TEST_F(ObjectDragTest, FurnitureStandsAtAWallUntilTheHandIsBehindIt) {
    const auto cupboard = AddProduct("cupboard", {"objeto"});
    for (const bool inPlan : {true, false}) {
        Look(inPlan);
        for (float x = 0.68f; x > -0.7f; x -= 0.08f) {
            Object3dEntity& object = PlaceAndSelect(cupboard, {3, 0, 2});
            DragTo(object, {x, 0, 2});
            // From inside, that wall is seen before everything behind it.
            const float expected = inPlan && x < -0.15f ? -0.56f : 0.56f;
            EXPECT_NEAR(object.Pose().Position().x, expected, 0.005f) << x << (inPlan ? ", plan" : "");
            object.DestroyMe();
        }
    }
}

// Each change costs a picture, and a page that draws doesn't rest.
TEST_F(ObjectDragTest, TheSceneComesToRestAroundASelection) {
    PlaceAndSelect(AddProduct("cupboard", {"objeto"}), {3, 0, 2});
    for (const bool inPlan : {true, false}) {
        Look(inPlan);
        home.application.Seconds(4);  // what took its place has faded
        home.application.display.scene.clear();
        home.application.Frames(5);
        EXPECT_THAT(home.application.display.scene, testing::IsEmpty()) << (inPlan ? "plan" : "3D");
    }
}

TEST_F(ObjectDragTest, FurnitureStaysBeforeTheWallThatIsSeenBehindIt) {
    Look(false);
    const bool isFromFront = engine::Camera::Main()->Pose().Position().z < 2;
    const float wall = isFromFront ? 3.95f : 0.05f, away = isFromFront ? -1 : 1;
    for (const auto& [kind, distance] : {std::pair{"objeto", 0.26f}, {"decoracion", 0.25f}}) {
        Object3dEntity& object = PlaceAndSelect(AddProduct(kind, {kind}), {3, 0, 2});
        const Vector2 start = OnScreen({3, 0, 2}), grip = OnScreen({3, 1, 2});
        user.Drag(grip, grip + OnScreen({3, 2, wall}) - start);
        EXPECT_THAT(object.Pose().Position(), IsNear(Vector3{3, 0, wall + away * distance})) << kind;
        object.DestroyMe();
    }
}

TEST_F(ObjectDragTest, WhatIsSelectedMovesByWhatStandsBeforeOrOnIt) {
    const auto box = [&](const char* name, Vector3 size, Vector3 place) -> Object3dEntity& {
        return PlaceAndSelect(AddBox(name, size), place);
    };
    for (const bool inPlan : {true, false}) {
        Look(inPlan);
        const Vector3 eye = engine::Camera::Main()->Pose().Position(), middle{3, 0, 2};
        const Vector3 towards = Vector3{eye.x - middle.x, 0, eye.z - middle.z}.Normalized();
        Object3dEntity& lamp = box("lamp", {0.3f, 0.5f, 0.3f}, middle + Vector3::Up() * 0.8f);
        Object3dEntity& table = box("table", {0.6f, 1, 0.6f}, middle + towards);
        Object3dEntity& sofa = box("sofa", {1.2f, 0.8f, 1.2f}, middle);
        for (const Object3dEntity* before : {&lamp, &table}) {
            if (inPlan && before == &table) continue;
            const Vector3 place = before->Pose().Position();
            const Vector2 press = OnScreen({place.x, 1, place.z});  // on both of them
            const Vector3 start = sofa.Pose().Position();
            user.Drag(press, press + Vector2{60, 0});
            EXPECT_GT(Vector3::Distance(sofa.Pose().Position(), start), 0.1f)
                << (before == &lamp ? "on it" : "before it") << (inPlan ? ", plan" : "");
            Undo();
            ObjectTransformController::Instance()->SetSelectedObject(sofa);
        }
        for (Object3dEntity* one : {&lamp, &table, &sofa}) one->DestroyMe();
    }
}

TEST_F(ObjectDragTest, FurnitureStandsFreelyBesideHiddenWalls) {
    const Location& room = *Entities(Home::Scene().GetLocations()).front();
    WallOf(room, 0).GetWallVisibility().SetHideWall();
    Object3dEntity& object = PlaceAndSelect(AddProduct("cupboard", {"objeto"}), {3, 0, 2});
    DragTo(object, {0.6f, 0, 2});
    EXPECT_THAT(object.Pose().Position(), IsNear(Vector3{0.6f, 0, 2}));
}

TEST_F(ObjectDragTest, ADragThatChangesNothingOrIsBrokenOffLeavesNoStep) {
    Look(true);
    Object3dEntity& object = PlaceAndSelect(AddProduct("cupboard", {"objeto"}), {3, 0, 2});
    const Vector2 grip = OnScreen({3, 0, 2}), away = OnScreen({4, 0, 2});
    const auto pull = [&] {
        user.Hold(grip, 0);
        user.MoveTo(away);
        EXPECT_THAT(object.Pose().Position(), IsNear(Vector3{4, 0, 2}));
    };
    pull();
    user.MoveTo(grip);
    user.Release();
    pull();
    user.PressKey("Escape");
    EXPECT_THAT(object.Pose().Position(), IsNear(Vector3{3, 0, 2}));
    user.Release();
    pull();
    ObjectTransformController::Instance()->ClearElementSelected();
    EXPECT_THAT(object.Pose().Position(), IsNear(Vector3{3, 0, 2}));
    user.Release();
    EXPECT_EQ(Steps(), 0u);
}

TEST_F(ObjectDragTest, UndoDuringADragTakesBackOnlyThat) {
    Look(true);
    Object3dEntity& object = PlaceAndSelect(AddProduct("cupboard", {"objeto"}), {3, 0, 2});
    DragTo(object, {4, 0, 2});
    user.Hold(OnScreen({4, 0, 2}), 0);
    user.MoveTo(OnScreen({2, 0, 2}));
    EditionManager::Instance()->Undo();
    home.application.Frames(2);
    EXPECT_THAT(object.Pose().Position(), IsNear(Vector3{4, 0, 2}));
    EXPECT_EQ(Steps(), 1u);
}

TEST_F(ObjectDragTest, WhatStandsOnATableGoesWithIt) {
    Look(true);
    const auto decoration = AddProduct("vase", {"decoracion"});
    Object3dEntity& vase = PlaceAndSelect(decoration, {2.3f, 2, 2});
    Object3dEntity& onVase = PlaceAndSelect(decoration, {2.3f, 4, 2});
    Object3dEntity& onFloor = PlaceAndSelect(decoration, {5, 0, 1});
    Object3dEntity& table = PlaceAndSelect(AddProduct("table", {"objeto"}), {2, 0, 2});
    const auto places = [&] {
        std::vector<Vector3> all;
        for (const auto* one : {&table, &vase, &onVase, &onFloor}) all.push_back(one->Pose().Position());
        return all;
    };
    const auto before = places();
    user.Drag(OnScreen({1.7f, 2, 2}), OnScreen({2.7f, 2, 2.5f}));
    EXPECT_THAT(places(), testing::ElementsAre(IsNear(Vector3{3, 0, 2.5f}), IsNear(Vector3{3.3f, 2, 2.5f}),
                                               IsNear(Vector3{3.3f, 4, 2.5f}), IsNear(Vector3{5, 0, 1})));
    EXPECT_EQ(Steps(), 1u);
    Undo();
    EXPECT_EQ(places(), before);
}

TEST_F(ObjectDragTest, ButtonsLeaveTheKnobInSight) {
    Look(true);
    Object3dEntity& vase = PlaceAndSelect(AddBox("vase", {0.2f, 0.4f, 0.2f}), {3, 0, 2});
    auto& buttons = *EntityPopupSceneButtonsController::Instance();
    buttons.ShowEntityPopup(vase);
    for (float yaw = 0; yaw < 360; yaw += 15) {
        vase.Pose().SetEulerAngles({0, yaw, 0});
        home.application.Frames(2);
        const Vector2 knob = OnScreen(ObjectTransformController::Instance()->Handle()->pose.Position());
        const engine::Rect card = buttons.OnScreen();
        EXPECT_GT(card.width, 0);
        EXPECT_FALSE(card.Contains(knob)) << yaw;
    }
}

TEST_F(ObjectDragTest, LengthsLeaveTheKnobInSight) {
    Look(true);
    Object3dEntity& object = PlaceAndSelect(AddProduct("cupboard", {"objeto"}), {3, 0, 2});
    ObjectWallDistanceController::Instance()->SetAssetDistances(object);
    for (float depth = 0.5f; depth < 3.5f; depth += 0.1f) {
        object.Pose().SetPosition({3, 0, depth});
        home.application.Frames(2);
        const Vector2 knob = OnScreen(ObjectTransformController::Instance()->Handle()->pose.Position());
        for (const MeasureLabel* label : engine::Scene::FindAll<MeasureLabel>()) {
            const Vector2 way = OnScreen(label->Pose().Position()) - knob;
            const bool isBeside = std::fabs(way.x) > label->Size().x / 2 + 15;
            EXPECT_TRUE(isBeside || std::fabs(way.y) > label->Size().y / 2 + 15) << depth;
        }
    }
}

TEST_F(ObjectDragTest, TheRingFitsAnObjectWhoseModelComesLater) {
    Look(true);
    const auto lamp = AddBox("lamp", {0.2f, 1, 0.2f});
    server.held = {"lamp"};
    Object3dEntity& object = Place(lamp, {3, 0, 2});
    auto& transform = *ObjectTransformController::Instance();
    transform.SetSelectedObject(object);
    home.application.Frames(2);
    const auto distance = [&] {
        return Vector2::Distance(OnScreen(transform.Handle()->pose.Position()), OnScreen({3, 0, 2}));
    };
    const float before = distance();
    server.Release("lamp");
    home.application.Until([&] { return IsShown(object); });
    home.application.Frames(2);
    EXPECT_LT(before, 60);
    EXPECT_LT(distance(), 60);
}

TEST_F(ObjectDragTest, LengthsLeaveTheAngleInSight) {
    Look(true);
    Object3dEntity& object = PlaceAndSelect(AddBox("lamp", {0.2f, 1, 0.2f}), {3, 0, 2});
    const auto& transform = *ObjectTransformController::Instance();
    ObjectWallDistanceController::Instance()->SetAssetDistances(object);
    for (const Vector3 place : {Vector3{3, 0, 2}, {0.6f, 0, 2}, {3, 0, 0.4f}}) {
        object.Pose().SetPosition(place);
        home.application.Frames(2);
        const Vector2 knob = OnScreen(transform.Handle()->pose.Position());
        user.Hold(knob, 0);
        for (int i = 0; i < 5; ++i) user.MoveTo(knob + Vector2{80, 80});
        const auto& angle = *transform.Handle()->Get<MeasureLabel>();
        EXPECT_EQ(angle.Text(), fmt::format("{:.0f}°", 360 - object.Pose().EulerAngles().y));
        for (const MeasureLabel* label : engine::Scene::FindAll<MeasureLabel>()) {
            const Vector2 way = OnScreen(label->Pose().Position()) - OnScreen(angle.Pose().Position());
            const Vector2 touching = (label->Size() + angle.Size()) / 2;
            EXPECT_TRUE(label == &angle || std::fabs(way.x) >= touching.x || std::fabs(way.y) >= touching.y)
                << label->Text() << " at " << place.x << ' ' << place.z;
        }
        user.PressKey("Escape");
        user.Release();
    }
}

TEST_F(ObjectDragTest, LengthsCoverNeitherTheObjectNorOneAnother) {
    Look(true);
    Object3dEntity& object = PlaceAndSelect(AddProduct("lamp", {"objeto"}), {3, 0, 2});
    engine::Camera::Main()->SetOrthographicSize(20);  // it is small, and so are some lengths
    ObjectWallDistanceController::Instance()->SetAssetDistances(object);
    for (const Vector3 place : {Vector3{3, 0, 2}, {0.6f, 0, 2}, {0.6f, 0, 0.4f}, {5.2f, 0, 3.2f}}) {
        object.Pose().SetPosition(place);
        home.application.Frames(2);
        std::vector<engine::Rect> taken;
        const engine::Bounds shape = object.GetRendererBounds();
        const Vector2 low = OnScreen(shape.min), high = OnScreen(shape.max);
        taken.push_back({low.x, low.y, high.x - low.x, high.y - low.y});
        for (const MeasureLabel* label : engine::Scene::FindAll<MeasureLabel>()) {
            const Vector2 size = label->Size(), corner = OnScreen(label->Pose().Position()) - size / 2;
            const engine::Rect area{corner.x, corner.y, size.x, size.y};
            for (const engine::Rect& other : taken) {
                const bool isApart = area.Right() <= other.Left() || other.Right() <= area.Left() ||
                                     area.Top() <= other.Bottom() || other.Top() <= area.Bottom();
                EXPECT_TRUE(isApart) << label->Text() << " at " << place.x << ' ' << place.z;
            }
            taken.push_back(area);
        }
        EXPECT_EQ(taken.size(), 5u);
    }
}

TEST_F(ObjectDragTest, NothingIsLostBelowAPanel) {
    Look(true);
    Object3dEntity& object = PlaceAndSelect(AddProduct("cupboard", {"objeto"}), {3, 0, 2});
    const Vector2 below = OnScreen({5, 0, 2});
    auto& panel = engine::Scene::Make<engine::Image>("Panel", &engine::Canvas::Make("Panels", 1));
    panel.Element().SetAnchors({}, {});
    panel.Element().SetSize({40, 40});
    panel.Element().SetScreenPosition(below);
    home.application.Frames();
    user.Hold(OnScreen({3, 0, 2}), 0);
    user.MoveTo(OnScreen({4, 0, 2}));
    user.MoveTo(below);
    user.Release();
    EXPECT_THAT(object.Pose().Position(), IsNear(Vector3{4, 0, 2}));
}

TEST_F(ObjectDragTest, DecorationStandsOnWhatIsUnderIt) {
    for (const bool inPlan : {true, false}) {
        Look(inPlan);
        Object3dEntity& table = PlaceAndSelect(AddProduct("table", {"objeto"}), {4, 0, 2});
        Object3dEntity& vase = PlaceAndSelect(AddProduct("vase", {"decoracion"}), {2, 0, 2});
        const Vector2 grip = OnScreen({2, 2, 2}) - OnScreen({2, 0, 2});
        user.Drag(OnScreen({2, 0, 2}) + grip, OnScreen({4, 2, 2}) + grip);
        EXPECT_THAT(vase.Pose().Position(), IsNear(Vector3{4, 2, 2}));
        home.application.Frames(2);
        user.Drag(OnScreen({4, 2, 2}) + grip, OnScreen({3, 0, 1}) + grip);
        EXPECT_THAT(vase.Pose().Position(), IsNear(Vector3{3, 0, 1}));
        vase.DestroyMe();
        table.DestroyMe();
    }
}

TEST_F(ObjectDragTest, ATrayGoesOntoATableWithItsCandle) {
    Look(true);
    PlaceAndSelect(AddProduct("table", {"objeto"}), {4, 0, 2});
    Object3dEntity& candle = PlaceAndSelect(AddProduct("candle", {"decoracion"}), {2.4f, 2, 2});
    Object3dEntity& tray = PlaceAndSelect(AddProduct("tray", {"decoracion"}), {2, 0, 2});
    const Vector2 grip = OnScreen({1.6f, 2, 2}) - OnScreen({2, 0, 2});  // beside the candle
    user.Drag(OnScreen({2, 0, 2}) + grip, OnScreen({4, 2, 2}) + grip);
    EXPECT_THAT(tray.Pose().Position(), IsNear(Vector3{4, 2, 2}));
    EXPECT_THAT(candle.Pose().Position(), IsNear(Vector3{4.4f, 4, 2}));
}

TEST_F(ObjectDragTest, ModulesOfASofaJoin) {
    Look(true);
    const auto module = AddProduct("module", {"objeto", "Sofas modulares"});
    module->snapPoints = {{-0.5f, 0, 0}, {0.5f, 0, 0}};
    PlaceAndSelect(module, {2, 0, 2});
    Object3dEntity& other = PlaceAndSelect(module, {4, 0, 1.5f});
    DragTo(other, {3.05f, 0, 2.2f});
    EXPECT_THAT(other.Pose().Position(), IsNear(Vector3{3, 0, 2}));
    home.application.Frames(2);
    DragTo(other, {3.4f, 0, 2});
    EXPECT_THAT(other.Pose().Position(), IsNear(Vector3{3.4f, 0, 2})) << "too far";
}

TEST_F(ObjectDragTest, TheRingTurnsInWholeDegrees) {
    for (const bool inPlan : {true, false}) {
        Look(inPlan);
        Object3dEntity& object = PlaceAndSelect(AddProduct("cupboard", {"objeto"}), {3, 0, 2});
        home.application.Frames(2);
        const Vector3 middle = object.Pose().Position() + Vector3::Up() * 0.02f;  // of the ring
        const Vector2 knob = OnScreen(ObjectTransformController::Instance()->Handle()->pose.Position());
        const engine::Ray ray = engine::Camera::Main()->ScreenPointToRay(knob);
        const Vector3 reach = ray.At((middle.y - ray.origin.y) / ray.direction.y) - middle;
        const auto at = [&](float degrees) {
            return OnScreen(middle + engine::Quaternion::Euler(0, degrees, 0) * reach);
        };
        const auto yaw = [&] { return object.Pose().EulerAngles().y; };
        user.Hold(knob, 0);
        user.MoveTo(at(30));
        EXPECT_NEAR(yaw(), 4, 0.01f) << "a fast hand";
        for (int i = 0; i < 60; ++i) user.MoveTo(at(90));
        EXPECT_NEAR(yaw(), 90, 1.01f);
        EXPECT_NEAR(yaw(), engine::Round(yaw()), 0.01f);
        user.Release();
        EXPECT_EQ(Steps(), 1u);
        Undo();
        EXPECT_NEAR(engine::DeltaAngle(yaw(), 0), 0, 0.01f);

        home.application.Frames(2);
        user.isPageSlow = true;
        user.Drag(knob, at(30));
        user.isPageSlow = false;
        EXPECT_NEAR(yaw(), 30, 1.01f) << "as far as many quick frames";
        JobManager::Instance()->ResetStacks();
        object.DestroyMe();
        home.application.Frames(3);
    }
}

TEST_F(ObjectDragTest, WhoeverDragsWhatStandsOnTheRingTurnsNothing) {
    Look(true);
    const auto cupboard = AddProduct("cupboard", {"objeto"});
    const Vector3 middle{3, 0, 2};
    const Object3dEntity& selected = PlaceAndSelect(cupboard, middle);
    home.application.Frames(2);
    const Vector3 knob = ObjectTransformController::Instance()->Handle()->pose.Position();
    const Vector3 opposite{2 * middle.x - knob.x, 0, 2 * middle.z - knob.z};
    const Object3dEntity& neighbour = Place(cupboard, opposite);
    home.application.Until([&] { return IsShown(neighbour); });
    user.Drag(OnScreen(opposite), OnScreen(opposite) + Vector2{100, 0});
    EXPECT_NEAR(engine::DeltaAngle(selected.Pose().EulerAngles().y, 0), 0, 0.01f);
}

// Wherever it is seen from, and however far a finger misses what it means.
TEST_F(ObjectDragTest, OnAPhoneTheBodyMovesAndTheKnobTurns) {
    home.application.device.isHandheld = true;
    home.application.display.shape.size = {390, 844};
    const std::vector<std::pair<const char*, Vector3>> boxes{
        {"vase", {0.1f, 0.2f, 0.1f}},  {"lamp", {0.3f, 1.6f, 0.3f}}, {"rug", {2, 0.01f, 1.4f}},
        {"chair", {0.5f, 0.9f, 0.5f}}, {"sofa", {2.2f, 0.8f, 0.9f}}, {"wardrobe", {1.5f, 2.2f, 0.6f}}};
    struct Place {
        const char* what;
        float pitch, distance;  // none: the plan
    };
    const Vector3 start{3, 0, 2};
    for (const Place look :
         {Place{"plan", 90, 0}, {"near", 36, 5}, {"far", 36, 14}, {"steep", 70, 9}, {"low", 12, 9}}) {
        Look(look.distance == 0);
        for (const auto& [name, size] : boxes) {
            Object3dEntity& object = PlaceAndSelect(AddBox(name, size), start);
            for (const float direction : {0.0f, 45.0f, 180.0f, 250.0f}) {
                if (look.distance > 0) {
                    auto& camera = SceneCameraManager::mainCamera->pose;
                    camera.SetRotation(engine::Quaternion::Euler(look.pitch, direction, 0));
                    camera.SetPosition(start - camera.Forward() * look.distance);
                }
                home.application.Frames(2);
                const auto pull = [&](Vector2 from) {
                    user.Hold(from, 0);
                    user.MoveTo(from + Vector2{30, 0});
                    const auto turned = engine::DeltaAngle(object.Pose().EulerAngles().y, 0);
                    const bool hasMoved = Vector3::Distance(object.Pose().Position(), start) > 0.01f;
                    user.PressKey("Escape");
                    user.Release();
                    return std::pair(hasMoved, std::fabs(turned) > 0.5f);
                };
                const Vector2 middle = OnScreen(object.GetRendererBounds().Center());
                for (const Vector2 miss : {Vector2{}, {12, 0}, {-12, 0}, {0, 12}, {0, -12}}) {
                    EXPECT_EQ(pull(middle + miss), std::pair(true, false))
                        << name << ", " << look.what << " from " << direction << ", " << miss.x << ' '
                        << miss.y;
                }
                const Vector2 knob =
                    OnScreen(ObjectTransformController::Instance()->Handle()->pose.Position());
                for (const Vector2 miss : {Vector2{}, {12, 0}, {-12, 0}, {0, 12}, {0, -12}}) {
                    EXPECT_EQ(pull(knob + miss), std::pair(false, true))
                        << name << "'s knob, " << look.what << " from " << direction << ", " << miss.x << ' '
                        << miss.y;
                }
            }
            object.DestroyMe();
            home.application.Frames(3);
        }
    }
}

TEST_F(ObjectDragTest, APieceThatWasTurnedIntoAWallGoesBack) {
    Look(true);
    Object3dEntity& object = PlaceAndSelect(AddProduct("cupboard", {"objeto"}), {3, 0, 0.4f});
    home.application.Frames(2);
    const Vector3 middle = object.Pose().Position();
    const Vector3 reach =
        engine::Scene::Find<RotateGizmoController>()->Owner().FindChild("Knob")->pose.Position() - middle;
    const auto at = [&](float degrees) {
        return OnScreen(middle + engine::Quaternion::Euler(0, degrees, 0) * reach);
    };
    user.Hold(at(0), 0);
    for (int i = 0; i < 60; ++i) user.MoveTo(at(90));
    EXPECT_TRUE(ObjectCollisionController::IsStuck(object));
    user.Release();
    EXPECT_NEAR(engine::DeltaAngle(object.Pose().EulerAngles().y, 0), 0, 0.01f);
    EXPECT_EQ(Steps(), 0u);
}

}  // namespace
}  // namespace app::test
