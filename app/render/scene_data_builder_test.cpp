#include "app/render/scene_data_builder.h"

#include "app/core/settings/configuration_installer.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/vexa_cube_entity.h"
#include "app/home/records/location_data.h"
#include "app/home/records/object_data.h"
#include "app/home/render_nodes/render_object_node.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_materials.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/test_products.h"
#include "app/view/cameras/fps_camera_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/skybox_controller.h"
#include "app/view/scenery.h"
#include "engine/io/json.h"
#include "engine/io/record_json.h"

namespace app {
namespace {

using engine::Nulls;
using engine::Vector3;

class SceneDataTest : public test::ProductsTest {
protected:
    SceneDataTest() {
        home.application.device.culture = engine::Culture();  // Spanish: numbers with a comma
        MakeScenery();
        home.application.Frames(2);
    }

    void Place(const std::shared_ptr<ObjectJson>& product, Vector3 position) {
        const Object3dEntity& placed = ProductsTest::Place(product, position);
        EXPECT_TRUE(home.application.Until([&] { return IsShown(placed); }));
    }
    RenderGroupNode Tree() {
        std::shared_ptr<RenderGroupNode> tree;
        engine::Routines::Start(RenderSceneTreeBuilder::Build(tree));
        EXPECT_TRUE(home.application.Until([&] { return tree != nullptr; }));
        return *tree;
    }

    // A line a node: number, type and name, without the numbers and letters that differ from run to run.
    static std::string Outline(const RenderNodeBase& node, const std::string& indent = "\n") {
        std::string text = indent + std::to_string(node.nodeId) + " " + node.type + " " +
                           node.name.substr(0, node.name.find('_'));
        if (const auto* instance = dynamic_cast<const RenderNodeInstance*>(&node))
            text += " of " + std::to_string(instance->originalNodeId);
        if (const auto* group = dynamic_cast<const RenderGroupNode*>(&node)) {
            for (const auto& child : group->children) text += Outline(*child, indent + "  ");
        }
        return text;
    }
};

// --- The tree ---

TEST_F(SceneDataTest, DescribesAHomeInOrderAndWhatIsRepeatedOnlyOnce) {
    EXPECT_EQ(Outline(Tree()), "\n0 Group Root\n  1 Camera VexaCamera");

    const Location& room = home.Rectangle(0, 0, 4, 3);
    room.GetCeiling()->ShowMe();
    home.application.Frames(2);
    const auto& window = test::Hang(AddProduct("window", {"ventana"}), test::WallOf(room, 1), {2, 1, 3});
    EXPECT_TRUE(home.application.Until([&] { return IsShown(window); }));
    AddMaterial("bulb", {"luz puntual"});
    const auto lamp = AddProduct("lamp", {"iluminacion"}, {"bulb"});
    for (const Vector3 place : {Vector3{1, 0, 1}, {2, 0, 1}, {9, 0, 9}}) Place(lamp, place);
    for (const float height : {0.5f, 0.5f, 0.8f})
        GenerateCubeAction{.dimensions = {1, height, 0.4f}, .startPosition = {2, 0, 2}}.GenerateShape();
    test::WallOf(room, 3).GetWallVisibility().SetHideWall();
    const RenderGroupNode tree = Tree();
    EXPECT_EQ(Outline(tree), R"(
0 Group Root
  1 Camera VexaCamera
  2 Group Room
    3 Mesh Floor
    4 Mesh Ceiling Interior
    5 Mesh EmitterCeilingPLane
    6 Mesh Ceiling Exterior
    7 Mesh 
  8 Group Object3DEntity
    9 Object Model
  10 Group Object3DEntity
    11 Instance Model of 9
  12 Group CubeContainer
    13 Mesh ScalableCube
  14 Group CubeContainer
    15 Instance ScalableCube of 13
  16 Group CubeContainer
    17 Mesh ScalableCube
  18 Group Wall
    19 Mesh FrontFace
    20 Mesh BackFace
    21 Mesh FrameFaces
    22 Group Molding
      23 Group MoldingSection0
        24 Mesh MoldingSection0
  25 Group Wall
    26 Mesh FrontFace
    27 Mesh BackFace
    28 Mesh FrameFaces
    29 Group Molding
      30 Group MoldingSection0
        31 Instance MoldingSection0 of 24
  32 Group Wall
    33 Mesh FrontFace
    34 Mesh BackFace
    35 Mesh FrameFaces
    36 Group Molding
      37 Group MoldingSection0
        38 Instance MoldingSection0 of 24
  39 Group Object3DEntity
    40 Object Model
  41 Group Object3DEntity
    42 Instance Model of 9)");
    size_t lights = 0;
    const std::string json = engine::WriteJson(tree);
    for (size_t at = 0; (at = json.find("lightSettings", at)) != std::string::npos; ++at) ++lights;
    EXPECT_EQ(lights, 4u) << "the ceiling, and each lamp its own";
}

TEST_F(SceneDataTest, WhatIsStillOnItsWayIsInThePictureAsItWillBe) {
    const Location& room = home.Rectangle(0, 0, 4, 3);
    home.application.Frames(2);
    AddMaterial("oak");
    AddMaterial("bulb", {"luz puntual"});
    server.held = {"model", "oak", "bulb"};
    ProductsTest::Place(AddProduct("sofa", {"objeto"}));
    const auto lamp = AddProduct("lamp", {"techo", "iluminacion"}, {"oak", "bulb"});
    ProductsTest::Place(lamp, {1, 2.5f, 1});
    ProductsTest::Place(lamp, {2, 2.5f, 1})
        .SetLightData(std::make_shared<LightData>(LightData{.lightTemp = 2, .intensity = 0.5f}));
    const auto floor = FloorData::Make();
    floor->SetNewMaterialId("oak");
    room.GetFloor().SetData(floor);
    WallEntity& wall = test::WallOf(room, 0);
    wall.GetWallData()->SetFrontMaterialId("oak");
    engine::Routines::Start(wall.GetWallMaterials().SetFrontWallMaterial());
    home.application.Frames(2);
    const std::string coming = engine::WriteJson(Tree());
    for (const std::string one : {"model", "oak", "bulb"}) server.Release(one);
    home.application.Frames(2);
    EXPECT_EQ(coming, engine::WriteJson(Tree()));
}

TEST_F(SceneDataTest, BaseboardsMatchTheFloorThatIsStillOnItsWay) {
    constexpr WallMoldings::Place BASEBOARD{MoldingKind::Baseboard, true};
    const Location& room = home.Rectangle(0, 0, 4, 3);
    const WallMoldings& moldings = *test::WallOf(room, 0).GetWallMoldings();
    home.application.Frames(2);
    const auto skirted = AddMaterial("parquet");
    skirted->baseboard_id = "skirting";
    DataProvider::Instance().allFloorData->materialsInfo.push_back(skirted);
    AddMaterial("skirting");
    AddMaterial("oak");
    for (const auto& [id, baseboard] : {std::pair("oak", "oak"), std::pair("parquet", "skirting")}) {
        server.held = {id};
        const auto floor = FloorData::Make();
        floor->SetNewMaterialId(id);
        room.GetFloor().SetData(floor);
        home.application.Frames(2);
        const auto shown = [&] { return moldings.GetMolding(BASEBOARD)->GetMaterial()->name; };
        EXPECT_FALSE(shown().starts_with(baseboard));
        EXPECT_EQ(moldings.GetRenderMaterial(BASEBOARD)->materialId, baseboard);
        server.Release(id);
        home.application.Frames(4);
        EXPECT_TRUE(shown().starts_with(baseboard)) << shown();
    }
}

TEST_F(SceneDataTest, EveryNodeIsWrittenAsTheServiceReadsIt) {
    engine::SceneObject& panel = engine::Scene::Create("Panel");
    panel.pose.SetLocalPose({1, 0.024f, -1e-5f}, engine::Quaternion::Euler(0, 90, 0), {1, 2.5f, 1});
    auto mesh = engine::Shared<engine::Mesh>::Make();
    mesh->SetVertices({{0, 0, 0}, {0, 1.5f, 0}, {1, 0, 0}});
    mesh->SetTriangles({0, 1, 2});
    auto oak = engine::Shared<engine::Material>::Make();
    oak->name = "oak (Instance)";
    panel.Add<engine::MeshRenderer>(mesh, oak);

    const std::string rays =
        R"("rayVisibilityCamera":true,"rayVisibilityDiffuse":true,"rayVisibilityGlossy":true,)"
        R"("rayVisibilityTransmission":true,"rayVisibilityVolumeScatter":true,"rayVisibilityShadow":true)";
    const std::string place =
        R"("transform":{"position":{"x":1.0,"y":0.024,"z":-1E-05},"rotationAngles":{"x":0.0,"y":90.0,"z":0.0},)"
        R"("scale":{"x":1.0,"y":2.5,"z":1.0}},)";
    const std::string nowhere =
        R"("transform":{"position":{"x":0.0,"y":0.0,"z":0.0},"rotationAngles":{"x":0.0,"y":0.0,"z":0.0},)"
        R"("scale":{"x":0.0,"y":0.0,"z":0.0}},)";
    const std::string lit = R"("material":{"lightSettings":{"intensity":1.5,"status":"on","color":"warm"}})";
    const auto light = std::make_shared<RenderLightSettings>();
    light->color = "warm";
    light->intensity = 1.5f;
    RenderGeometryNode geometry("panel", panel);
    geometry.nodeId = 7;
    const RenderObjectNode sofa("sofa-1");
    const RenderLightObjectNode lamp("lamp-1", light);
    RenderGroupNode group(panel);
    group.AddNode(std::make_shared<RenderObjectNode>(sofa));

    const auto write = [](const auto& node) { return engine::WriteJson(node, Nulls::Skip); };
    EXPECT_EQ(
        write(geometry),
        R"({"material":{"materialId":"oak"},"geometry":{"positions":{"valuesArray":)"
        R"([0.0,0.0,0.0,0.0,1.5,0.0,1.0,0.0,0.0]},"normals":{"valuesArray":[]},"uvs":{"valuesArray":[]},)"
        R"("triangleIndices":{"valuesArray":[0.0,1.0,2.0]}},"name":"Panel","nodeId":7,"type":"Mesh",)" +
            place + rays + "}");
    const std::string object =
        R"({"objectId":"sofa-1","name":"","nodeId":0,"type":"Object",)" + nowhere + rays + "}";
    EXPECT_EQ(write(sofa), object);
    EXPECT_EQ(write(lamp), R"({"objectId":"lamp-1",)" + lit + R"(,"name":"","nodeId":0,"type":"Object",)" +
                               nowhere + rays + "}");
    EXPECT_EQ(write(sofa.CopyNode(geometry)),
              R"({"originalNodeId":7,"name":"","nodeId":0,"type":"Instance",)" + nowhere + rays + "}");
    EXPECT_EQ(
        write(lamp.CopyNode(geometry)),
        "{" + lit + R"(,"originalNodeId":7,"name":"","nodeId":0,"type":"Instance",)" + nowhere + rays + "}");
    EXPECT_EQ(write(group), R"({"children":[)" + object + R"(],"name":"Panel","nodeId":0,"type":"Group",)" +
                                place + rays + R"(,"Count":1})");
}

TEST_F(SceneDataTest, APaintIsTheOneOfItsColour) {
    auto record = std::make_shared<MaterialJson>();
    record->_id = "paint";
    record->low = MaterialLow();
    record->low->colors = {{"#ffffff", "", "white-1"}, {"#C0ffee", "", "mint-1"}};
    DataProvider::Instance().allPaintMaterialsData->materialsInfo = {record};
    engine::Material wall;
    wall.name = "paint (Instance)";
    wall.SetNumber(0.3f, "_Glossiness");
    const auto write = [&](const char* color) {
        wall.SetColor(*engine::Color::FromHex(color));
        return engine::WriteJson(RenderMaterial::Of(wall));
    };
    const std::string finish = R"({"materialBumpFactor":0.0,"materialIsShiny":true,"materialId":)";
    EXPECT_EQ(write("C0FFEE"), finish + "\"mint-1\"}");
    EXPECT_EQ(write("123456"), finish + "\"white-1\"}") << "of no colour in the list";
    record->low->colors.clear();
    EXPECT_EQ(write("C0FFEE"), finish + "\"paint\"}");
}

static bool IsNear(Vector3 a, Vector3 b) {
    return Vector3::Distance(a, b) < 0.001f;
}

// Where the first corner of each piece of a moulding is.
static void FindPieces(const RenderNodeBase& node, const engine::Matrix4& around,
                       std::vector<std::pair<std::string, Vector3>>& found) {
    const auto& [position, angles, scale] = node.transform;
    const auto pose = around * engine::Matrix4::Pose(position, engine::Quaternion::Euler(angles), scale);
    if (const auto* mesh = dynamic_cast<const RenderGeometryNode*>(&node);
        mesh && node.name.starts_with("MoldingSection")) {
        const auto& numbers = mesh->geometry.positions->valuesArray;
        found.emplace_back(node.name, pose.Point({numbers[0], numbers[1], numbers[2]}));
    }
    if (const auto* group = dynamic_cast<const RenderGroupNode*>(&node)) {
        for (const auto& child : group->children) FindPieces(*child, pose, found);
    }
}

TEST_F(SceneDataTest, MouldingsLieWhereTheEditorShowsThem) {
    home.Rectangle(1, 2, 4, 3);
    std::vector<std::pair<std::string, Vector3>> pieces;
    FindPieces(Tree(), {}, pieces);
    ASSERT_FALSE(pieces.empty());
    for (const auto& [name, corner] : pieces) {
        const engine::MeshRenderer* shown = nullptr;
        for (auto* one : engine::Scene::FindAll<engine::MeshRenderer>()) {
            if (one->Owner().name == name) shown = one;
        }
        EXPECT_TRUE(IsNear(corner, shown->Pose().ToWorld(shown->GetMesh()->Vertices()[0]))) << name;
    }
}

TEST_F(SceneDataTest, WallsAreAsByDefaultWhereNobodyHasChosenAMaterial) {
    const Location& room = home.Rectangle(0, 0, 4, 3);
    const auto top = [&] {
        const auto node = test::WallOf(room, 0).GetRenderWallData(true)->children.at(2);
        return dynamic_cast<const RenderGeometryNode&>(*node).material->materialId;
    };
    EXPECT_EQ(top(), InstalledDefaultMaterials()->wallMaterialId);
    auto oak = engine::Shared<engine::Material>::Make();
    oak->name = "oak";
    test::WallOf(room, 0).SetNewFrameMaterial(oak);
    EXPECT_EQ(top(), "oak");
}

TEST_F(SceneDataTest, AViewFromAboveIsOpenAsOnTheScreen) {
    const Location& room = home.Rectangle(0, 0, 4, 3);
    room.GetCeiling()->ShowMe();
    const auto& window = test::Hang(AddProduct("window", {"ventana"}), test::WallOf(room, 3), {2, 1, 0});
    ASSERT_TRUE(home.application.Until([&] { return IsShown(window); }));
    const auto count = [](const RenderGroupNode& tree, const std::string& name) {
        size_t found = 0;
        const std::string outline = Outline(tree);
        for (size_t at = 0; (at = outline.find(name, at)) != std::string::npos; ++at) ++found;
        return found;
    };
    auto& camera = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
    const auto look = [&](CameraBaseState& mode, Vector3 from, Vector3 to) {
        camera.SetMode(&mode, false, false);
        camera.PlaceCamera({from, engine::Quaternion::LookRotation(to - from)});
        camera.orbitController->CheckMaterialTransparency();
        home.application.Frames();
        return *RenderSceneTreeBuilder::BuildView(RenderImageType::imageView);
    };
    test::WallOf(room, 1).GetWallMoldings()->SetMoldingId({MoldingKind::CeilingCornice, true},
                                                          MoldingsId::ceilingCorniceCurve);
    const auto hasCornice = [](const RenderGroupNode& tree) {
        return engine::WriteJson(std::make_shared<RenderGroupNode>(tree), Nulls::Skip).find("Cornice") !=
               std::string::npos;
    };
    const RenderGroupNode around = look(*camera.orbitController, {2, 6, -6}, {2, 1, 1.5f});
    EXPECT_EQ(count(around, "Ceiling"), 0u);
    EXPECT_FALSE(hasCornice(around));
    EXPECT_EQ(count(around, "Group Wall"), 3u) << "without the one that the view looks through";
    EXPECT_EQ(count(around, "Object3DEntity"), 0u) << "nor its window";
    EXPECT_EQ(count(Tree(), "Group Wall") + count(Tree(), "Object3DEntity"), 5u)
        << "the readable copy has all";
    EXPECT_GT(count(Tree(), "Ceiling"), 0u);

    const RenderGroupNode inside = look(*camera.fpsController, {2, 1.6f, 1}, {2, 1.6f, 2});
    EXPECT_GT(count(inside, "Ceiling"), 0u);
    EXPECT_TRUE(hasCornice(inside));
    EXPECT_EQ(count(inside, "Group Wall"), 4u);
}

// --- The document ---

TEST_F(SceneDataTest, APictureHasTheLightOfItsHourAndRoom) {
    Scenery::Instance().m_dirLightController->SetLightMode(LightMode::sunset);
    Scenery::Instance().m_skyboxController->SetSkyboxRotation(90);
    const RenderOrder order{.name = "Salón",
                            .imageType = RenderImageType::image360,
                            .resolution = {1920, 1080},
                            .samplingLevel = 9};
    const auto scene =
        std::dynamic_pointer_cast<CyclesRenderSceneData>(SceneDataBuilder::GenerateSceneData(order));
    const engine::Json json = *engine::ParseJson(engine::WriteJson(scene, Nulls::Skip));
    std::string members;
    for (const auto& [name, value] : json.items()) members += name + " ";
    EXPECT_EQ(members,
              "renderSettings environment dependenciesType previewRenderSettings axisSetup sceneTree "
              "SamplingLevel RenderResolution ImageType ");
    EXPECT_EQ(json["renderSettings"]["name"], "Salón");
    EXPECT_EQ(json["renderSettings"]["watermark"], false);
    EXPECT_EQ(json["RenderResolution"]["width"], 1920);
    EXPECT_EQ(json["SamplingLevel"], 9);
    EXPECT_EQ(json["environment"]["ibl"]["iblBackgroundLayer"]["iblOffset"]["x"], 90);
    const auto& camera = dynamic_cast<const RenderCameraGroupNode&>(*scene->sceneTree.root->children.at(0));
    EXPECT_EQ(camera.lens, "Spherical");
    EXPECT_EQ(camera.transform.rotationAngles, Vector3());

    const auto& options = EngineOptionsData::Installed();
    const auto& evening = options.GetEnvironmentMode(LightMode::sunset, LocationType::Interior);
    EXPECT_EQ(evening.EnvironmentMode, LightMode::sunset);
    EXPECT_EQ(scene->environment.sun.sunTemperature, evening.sun.sunTemperature);
    EXPECT_GT(scene->environment.locationAndTime.direction.y, 0) << "the sun stands above the ground";
    EXPECT_NE(options.GetEnvironmentMode(LightMode::sunset, LocationType::Exterior).filmExposure,
              evening.filmExposure);
}

TEST_F(SceneDataTest, AnEditionBringsItsOwnLook) {
    const auto bundle = engine::ReadFlatJson<SystemData>(
        R"({"renderOptionsData": {"axisSetup": "Y", "EnvironmentOptionsList": [{"filmExposure": 0.25}]}})");
    ConfigurationInstaller::Instance().SetSystemData(std::make_shared<SystemData>(bundle.value));
    const auto scene = SceneDataBuilder::GenerateSceneData({});
    EXPECT_EQ(scene->axisSetup, "Y");
    EXPECT_EQ(dynamic_cast<CyclesRenderSceneData&>(*scene).environment.filmExposure, 0.25f)
        << "the only one there is";
}

TEST_F(SceneDataTest, AnEditionNamesTheSecondEngine) {
    const auto bundle = engine::ReadFlatJson<SystemData>(
        R"({"renderOptionsData": {"engine": "Vorlane", "axisSetup": "Vexa", "EnvironmentOptionsList":
            [{"sun": {"sunPower": 2}}], "renderSettings": {"sharpness": 30, "denoiserKf": 0.25}}})");
    ConfigurationInstaller::Instance().SetSystemData(std::make_shared<SystemData>(bundle.value));
    const RenderOrder order{
        .imageType = RenderImageType::image360, .resolution = {720, 360}, .samplingLevel = 9};
    std::string json = engine::WriteJson(SceneDataBuilder::GenerateSceneData(order), Nulls::Skip);
    EXPECT_EQ(
        json.substr(0, json.find(R"("environment")")),
        R"({"renderSettings":{"denoiserChannel":{"enabled":false,"depth":0,"extension":""},"burn":0.0,"denoiserKc1":0.45,)"
        R"("denoiserKc2":0.45,"denoiserKf":0.25,"denoiserKc4":0.45,"denoiserWindowRadius":10,)"
        R"("whitepoint":6500,"gamma":2.2,"tint":0.0,"dosharpness":true,"sharpness":30.0,"activeCamera":0,)"
        R"("renderChannel":{"enabled":false,"depth":0,"extension":""},"renderResolution":{"width":720,"height":360},)"
        R"("sl":9},)");
    const engine::Json scene = *engine::ParseJson(json);
    EXPECT_EQ(scene["environment"]["sun"]["sunPower"], 2);
    EXPECT_EQ(scene["environment"].begin().key(), "envType");
    const engine::Json& camera = scene["sceneTree"]["root"]["children"][0];
    EXPECT_EQ(camera.begin().key(), "exposure");
    EXPECT_EQ(camera["exposure"], "brightInterior");
    EXPECT_EQ(camera["lens"], "Spherical");
    EXPECT_EQ(scene["RenderResolution"]["width"], 720);
}

}  // namespace
}  // namespace app
