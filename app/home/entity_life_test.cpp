// What the user has made is the same after undo and redo, and after saving and opening.
#include <regex>

#include "app/commands/location_removal_job_command.h"
#include "app/commands/walls/vertex_removal_job_command.h"
#include "app/home/objects/object_vexa_3d_entity_builder.h"
#include "app/home/objects/vexa_wall_cube_entity.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/rooms/location_state.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/test_products.h"
#include "engine/io/object_graph.h"
#include "engine/io/record_json.h"

namespace app::test {
namespace {

using engine::Quaternion;
using engine::Vector3;
using testing::IsEmpty;

class EntityLifeTest : public ProductsTest {
protected:
    // A room with one object of every kind, and two outside.
    EntityLifeTest() {
        const auto lamp = AddProduct("lamp", {"lamparas de iluminacion"});
        Place(AddProduct("chair", {"objeto"}), {1, 0, 1}).Pose().SetRotation(Quaternion::Euler(0, 90, 0));
        Place(AddProduct("pendant", {"techo"}), {2, 3, 1});
        Place(lamp, {3, 0, 1}).SetLightData(std::make_shared<LightData>(LightData{.intensity = 3}));
        Place(AddProduct("tree", {"objeto"}), {-3, 0, 1});
        for (const float x : {2.0f, -5.0f}) {
            GenerateCubeAction{.dimensions = {1, 0.5f, 0.25f}, .startPosition = {x, 0, 2}}.GenerateShape();
        }
        Hang(AddProduct("door", {"puerta"}), WallOf(room, 0), {0, 0, 1.5f});
        Hang(AddProduct("picture", {"cuadros"}), WallOf(room, 1), {2, 1, 3});
        Hang(lamp, WallOf(room, 2), {4, 1, 1.5f})
            .SetLightData(std::make_shared<LightData>(LightData{.range = 5}));
        GenerateWallCubeAction{.dimensions = {1, 0.5f, 0.25f},
                               .positionInWall = {2, 1, 0.05f},
                               .finalRotation = Quaternion::Euler(0, 180, 0),
                               .wallToBeAttached = WallOf(room, 3)}
            .GenerateShape();
        // These never arrive.
        std::static_pointer_cast<FloorData>(room.GetFloor().GetData(false))->_floorMaterial->materialId =
            "oak";
        std::static_pointer_cast<CeilingData>(room.GetCeiling()->GetData(false))
            ->_ceilingMaterialData->materialId = "plaster";
        WallOf(room, 0).GetWallData()->frontMaterial->materialId = "brick";
    }

    static std::shared_ptr<SceneEntityData> Save() {
        auto data = SceneEntityData::Make();
        data->SetLocationData(Home::Scene().GetLocations().ToList());
        data->SetObject3dDataDetached(Home::Scene().GetAllFloorAssetsWithoutLocation().ToList());
        return data;
    }
    // A line for each value. The records' ids are new each time.
    static std::string Text(const SceneEntityData& data) {
        const std::string text =
            std::regex_replace(engine::WriteJson(data), std::regex(R"("id":"[^"]*")"), "");
        return std::regex_replace(text, std::regex(","), ",\n");
    }
    static std::vector<ObjectEntity*> Objects() {
        std::vector<ObjectEntity*> objects;
        for (const auto& walk : {Home::Scene().GetAllFloorAssets(), Home::Scene().GetAllWallAssets(),
                                 Home::Scene().GetAllFloorAssetsWithoutLocation()}) {
            for (ObjectEntity& one : walk) objects.push_back(&one);
        }
        return objects;
    }

    Location& room = home.Rectangle(0, 0, 4, 3);
};

TEST_F(EntityLifeTest, ObjectsComeBackWithUndo) {
    const std::string before = Text(*Save());
    const auto objects = Objects();
    ASSERT_EQ(objects.size(), 10u);
    for (ObjectEntity* object : objects) {
        LocationState::HideEntityNode(*object);
        EXPECT_EQ(Objects().size(), 9u);
        EXPECT_NE(Text(*Save()), before) << object->Owner().name;
        object->RelocateNode();
        object->GetEntityNode()->SetVisibility(true);
        object->ShowMe();
    }
    EXPECT_EQ(Text(*Save()), before);
}

TEST_F(EntityLifeTest, BoxesComeBackWhenTheirPlacementIsRedone) {
    const std::string before = Text(*Save());
    for (ObjectEntity* object : Objects()) {
        if (!dynamic_cast<VexaBox*>(object)) continue;
        LocationState::HideEntityNode(*object);
        object->GetEntityNode()->SetVisibility(true);
        object->RelocateNode();
    }
    EXPECT_EQ(Text(*Save()), before);
}

TEST_F(EntityLifeTest, WallsComeBackWithWhatHangsOnThem) {
    const std::string before = Text(*Save());
    const auto walls = room.GetLocationGraph().GetWallsInSequence();
    for (const auto& wall : walls) {
        LocationState::HideEntityNode(*wall);
        EXPECT_EQ(Objects().size(), 9u) << "nothing counts what nobody sees";
        LocationState::ShowEntityNode(*wall);
        EXPECT_EQ(Objects().size(), 10u);
        LocationState::HideEntityNode(*wall->m_startVertex);
        LocationState::ShowEntityNode(*wall->m_startVertex);
    }
    EXPECT_EQ(Text(*Save()), before);

    const engine::Ref<ObjectEntity> picture = WallOf(room, 1).GetWallAssets().m_WallObjectsAttached.at(0);
    LocationState::HideEntityNode(WallOf(room, 1));
    WallOf(room, 1).DestroyMe();
    EXPECT_FALSE(picture) << "nothing could bring it back";
}

TEST_F(EntityLifeTest, RoomsComeBackWhole) {
    VertexRemovalJobCommand removal(*WallOf(room, 1).m_endVertex);
    removal.Execute();
    const std::string before = Text(*Save());
    LocationRemovalJobCommand command(room);
    command.Execute();
    EXPECT_THAT(Save()->locationData, IsEmpty());
    removal.Destroy();  // it has left the history
    command.Undo();
    EXPECT_EQ(Text(*Save()), before);
}

TEST_F(EntityLifeTest, AFileGivesBackEverything) {
    for (ObjectEntity* object : Objects()) {
        if (auto* box = dynamic_cast<VexaBox*>(object)) box->materialReference = "Walnut";
    }
    const auto saved = Save();
    const auto file = engine::WriteGraph(saved);
    WorldManager::Instance()->CleanInventory();
    const auto opened = engine::ReadGraph<SceneEntityData>(file);
    ASSERT_TRUE(opened) << opened.error;
    LocationDataBuilder::BuildLocation(*opened.value->locationData.at(0));
    for (const auto& box : opened.value->vexaCubeDataDetached)
        ObjectVexa3dEntityBuilder().InstantiateFromData(box);
    for (const auto& object : opened.value->object3dDataDetached) {
        Object3dEntityBuilder().InstantiateObject3dFromData(object);
    }
    home.application.Frames(3);
    EXPECT_EQ(Text(*Save()), Text(*saved));
}

TEST_F(EntityLifeTest, ADoorBetweenRoomsIsStoredOnce) {
    home.Rectangle(-4, 0, 4, 3);
    for (int save = 0; save < 2; ++save) {
        const std::string text = Text(*Save());
        const std::string door = R"("objectId":"door")";
        EXPECT_NE(text.find(door), std::string::npos);
        EXPECT_EQ(text.find(door), text.rfind(door));
    }
}

}  // namespace
}  // namespace app::test
