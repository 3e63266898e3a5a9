// Opening projects that can't be shown as a whole: damaged, or with products that the catalogue lacks.
#include <random>
#include <regex>

#include "app/commands/location_removal_job_command.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/test_products.h"
#include "app/projects/project_file.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"
#include "app/view/scenery.h"
#include "engine/io/record_json.h"

namespace app {
namespace {

using engine::Bytes;
using testing::HasSubstr;

// Gives each test a catalogue of three products and the steps to open, save and empty a project in
// the scene. The popup listener keeps what the user was told in told, so a test can check it after
// opening.
class DamagedProjectTest : public test::ProductsTest {
protected:
    DamagedProjectTest() {
        MakeScenery();
        AddProduct("chair", {"objeto"});
        AddProduct("door", {"puerta"});
        AddProduct("picture", {"pared", "cuadros"});
        // Each popup overwrites told, so it holds the last message. A test that looks for silence
        // clears it first.
        UIEvents::OnPopupOpen.Add(&listener, [this](PopupType, const std::string&, const std::string& message,
                                                    const Options&) { told = message; });
    }

    // Two rooms, each with a door, a picture, a chair and boxes.
    static std::shared_ptr<SceneEntityData> MakeProject() {
        auto project = SceneEntityData::Make();
        // The second room begins at x = 4, where the first ends, so the two lie side by side.
        for (const float x : {0.0f, 4.0f}) {
            const auto room =
                LocationDataBuilder::CreateLocationData({{x, 0, 0}, {x, 0, 3}, {x + 4, 0, 3}, {x + 4, 0, 0}});
            const auto chair = Data::New<Object3dData>();
            chair->assetId = "chair";
            chair->position = {x + 2, 0, 1};
            room->Object3dData = {chair};
            const auto box = Data::New<ObjectVexaData>();
            box->vexaType = "VexaCubeEntity";
            box->position = {x + 3, 0, 2};
            box->objectVexa = std::make_shared<ObjectVexa>();
            box->shapeData = std::make_shared<CubeData>();
            box->shapeData->dimensions = {1, 1, 0.5f};
            room->VexaObject3dData = {box};
            const auto door = Data::New<wallDataObject>();
            door->objectId = "door";
            door->position = {x + 2, 0, 3};
            const auto picture = Data::New<LightWallObject3dData>();
            picture->objectId = "picture";
            picture->position = {x + 3, 1, 2.95f};
            // Wall 1 goes from the second corner to the third, along z = 3. The door lies in that
            // line and the picture 0.05 in front of it, inside the room.
            room->WallData[1]->inWallObjects = {door};
            room->WallData[1]->inWallLightObjects = {picture};
            project->locationData.push_back(room);
        }
        return project;
    }

    // Building goes on after BuildSceneEntity has returned, so the listener is added first and
    // frames run until it is called.
    void Open(const std::shared_ptr<SceneEntityData>& project) {
        bool isComplete = false;
        const engine::Object waiting;
        NetworkEvents::OnLoadComplete.Add(&waiting, [&] { isComplete = true; });
        builder.BuildSceneEntity(project);
        EXPECT_TRUE(home.application.Until([&] { return isComplete; }));
        home.application.Frames(3);
    }

    // Takes its records from what now stands in the scene: the rooms, which bring their own
    // contents, and the floor assets that are in no room.
    static std::shared_ptr<SceneEntityData> Save() {
        auto saved = SceneEntityData::Make();
        saved->SetLocationData(test::Home::Scene().GetLocations().ToList());
        saved->SetObject3dDataDetached(test::Home::Scene().GetAllFloorAssetsWithoutLocation().ToList());
        return saved;
    }
    // Without the records' ids, which are new each time.
    static std::string Text(const SceneEntityData& project) {
        return std::regex_replace(engine::WriteJson(project), std::regex(R"("id":"[^"]*")"), "");
    }
    static void Clean() { WorldManager::Instance()->hierarchyIterator->CleanSceneHierarchy(); }
    // The file has to be written before the scene is emptied, because Save reads the scene.
    void Reopen() {
        const auto file = WriteProjectFile(Save());
        Clean();
        Open(*ReadProjectFile(file));
    }

    engine::Object listener;
    SceneEntityDataBuilder builder;
    std::string told;
};

TEST_F(DamagedProjectTest, OpensTheRestAndTellsWhatIsMissing) {
    const auto project = MakeProject();
    Open(*ReadProjectFile(WriteProjectFile(project)));
    EXPECT_EQ(told, "");
    EXPECT_EQ(test::Home::Scene().GetAssets().Count(), 2);

    Clean();
    // The wall without vertices costs the first room its outline. The other two changes each hit a
    // single object in the second room, which itself can still be built.
    project->locationData[0]->WallData[2]->verticesData = nullptr;
    project->locationData[1]->Object3dData[0]->assetId = "no longer sold";
    project->locationData[1]->VexaObject3dData[0]->shapeData = nullptr;
    Open(*ReadProjectFile(WriteProjectFile(project)));
    EXPECT_EQ(test::Home::Scene().GetLocationCount(), 1);
    EXPECT_EQ(test::Home::Scene().GetAllFloorAssetsWithoutLocation().Count(), 2)
        << "the furniture of the lost room";
    EXPECT_THAT(told, HasSubstr("Habitaciones: 1"));
    // The chair with the unknown product is the one object counted here. The box without a shape
    // is told of in the sentence that follows.
    EXPECT_THAT(told, HasSubstr("Objetos: 1\n\nHay objetos dañados"));
    // The lost room was first in the project but is saved after the one that stands, hence index
    // 1. Its wall 1 was not damaged and must still have the door and the picture.
    const auto& wall = *Save()->locationData.at(1)->WallData.at(1);
    EXPECT_EQ(wall.inWallObjects.size() + wall.inWallLightObjects.size(), 2u) << "of the lost room";
}

// --- Products that the catalogue lacks for a while ---

class LackingProductsTest : public DamagedProjectTest {
protected:
    // Opened without a catalogue, as it was saved with one.
    LackingProductsTest() {
        const auto project = MakeProject();
        const auto lamp = Data::New<LightObject3dData>();
        lamp->assetId = "chair";
        lamp->position = {5, 0, 1};
        lamp->lightData = std::make_shared<LightData>(LightData{.intensity = 3});
        project->locationData[1]->LightObjectData = {lamp};
        const auto tree = Data::New<Object3dData>();
        tree->assetId = "chair";
        tree->position = {-3, 0, 1};
        project->object3dDataDetached = {tree};
        // The whole project is opened and saved once with the full catalogue, to have a text to
        // compare with. Then the catalogue is swapped for an empty one and the project reopened,
        // which is the state each test starts in.
        Open(project);
        whole = Text(*Save());
        SwitchCatalogue();
        Reopen();
    }

    // Swapping keeps the full catalogue in other, so a second call brings it back.
    void SwitchCatalogue() { std::swap(other, DataProvider::Instance().allObjectsData); }

    std::shared_ptr<ObjectsFromJSon> other = std::make_shared<ObjectsFromJSon>();
    std::string whole;
};

TEST_F(LackingProductsTest, TheyStandAgainWhenTheyAreBack) {
    EXPECT_EQ(test::Home::Scene().GetAllFloorAssets().Count(), 2) << "the boxes";
    EXPECT_EQ(test::Home::Scene().GetAllWallAssets().Count(), 0);
    // Two chairs, two doors, two pictures, the lamp and the tree make 8. The boxes need no product
    // and stand.
    EXPECT_THAT(told, HasSubstr("Objetos: 8"));
    EXPECT_EQ(Text(*Save()), whole);
    // This time the file comes from a scene in which those objects never stood, so their records
    // must have been kept beside it.
    Reopen();
    EXPECT_EQ(Text(*Save()), whole) << "saved again without them";

    SwitchCatalogue();
    told = "";
    Reopen();
    EXPECT_EQ(told, "");
    // Two boxes, two chairs and the lamp make 5; the tree stands outside the rooms and isn't
    // counted. On the walls are two doors and two pictures.
    EXPECT_EQ(test::Home::Scene().GetAllFloorAssets().Count(), 5);
    EXPECT_EQ(test::Home::Scene().GetAllWallAssets().Count(), 4);
    EXPECT_EQ(Text(*Save()), whole);
}

TEST_F(LackingProductsTest, TheyGoAndComeWithTheirRoom) {
    const engine::Ref<Location> room = test::Home::Scene().GetLocations().ToList().at(0);
    LocationRemovalJobCommand removal(*room);
    removal.Execute();
    const auto rest = Save();
    ASSERT_EQ(rest->locationData.size(), 1u);
    // This chair is not in the scene. Its record belongs to the remaining room and is saved with
    // it, while the other chair left with the removed room.
    EXPECT_EQ(rest->locationData[0]->Object3dData.size(), 1u);
    removal.Undo();
    EXPECT_EQ(Save()->locationData.at(1)->Object3dData.size(), 1u);

    // Kept records must go with the scene, or they would turn up in the next project that is
    // saved.
    Clean();
    const auto next = Save();
    EXPECT_TRUE(next->locationData.empty() && next->object3dDataDetached.empty()) << "another project";
}

TEST_F(LackingProductsTest, TheyFollowTheirPartOfADividedWall) {
    const engine::Ref<Location> room = test::Home::Scene().GetLocations().ToList().at(0);
    // The wall from x = 0 to 4 is divided at 2.6. The door at 2 belongs to the first part, the
    // picture at 3 to the second.
    room->GetLocationBehaviour()->AddSuccessiveWallTo(test::WallOf(*room, 1), {2.6f, 0, 3});
    const auto& walls = Save()->locationData.at(0)->WallData;
    EXPECT_EQ(walls.at(1)->inWallObjects.size(), 1u) << "the door";
    EXPECT_EQ(walls.at(2)->inWallLightObjects.size(), 1u) << "the picture";
}

// --- Any damage ---

TEST_F(DamagedProjectTest, RandomChangesNeitherCrashNorHang) {
    const Bytes sound = WriteProjectFile(MakeProject());
    // The fixed seed makes every run damage the same bytes, so a failure can be repeated.
    std::mt19937 random(1);
    int opened = 0;
    for (int i = 0; i < 4000; ++i) {
        Bytes damaged = sound;
        for (uint32_t changes = random() % 4 + 1; changes > 0; --changes) {
            damaged[random() % damaged.size()] = static_cast<uint8_t>(random());
        }
        // Every tenth file is also cut, to a length from 0 to one byte less than the whole.
        if (i % 10 == 0) damaged.resize(random() % damaged.size());
        const auto project = ReadProjectFile(damaged);
        EXPECT_EQ(project.error.empty(), *project != nullptr);
        // opened counts just the files that could be read, and every twentieth of them goes
        // through the scene as well. More than 1000 readable files thus mean at least 50 openings.
        if (!project || ++opened % 20 != 0) continue;
        Open(*project);
        EXPECT_TRUE(ReadProjectFile(WriteProjectFile(Save())));
        Clean();
    }
    EXPECT_GT(opened, 1000);
}

}  // namespace
}  // namespace app
