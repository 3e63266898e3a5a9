// Opening what is left of a damaged project.
#include <random>

#include "app/core/ui_events.h"
#include "app/net/network_events.h"
#include "app/projects/project_file.h"
#include "app/projects/scene_entity_data.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/scene/test_products.h"
#include "app/view/scenery.h"

namespace app {
namespace {

using engine::Bytes;
using testing::HasSubstr;

class DamagedProjectTest : public test::ProductsTest {
protected:
    DamagedProjectTest() {
        MakeScenery();
        AddProduct("chair", {"objeto"});
        AddProduct("door", {"puerta"});
        AddProduct("picture", {"pared", "cuadros"});
        UIEvents::OnPopupOpen.Add(&listener, [this](PopupType, const std::string&, const std::string& message,
                                                    const Options&) { told = message; });
    }

    // Two rooms, each with a door, a picture, a chair and boxes.
    static std::shared_ptr<SceneEntityData> MakeProject() {
        auto project = SceneEntityData::Make();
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
            room->WallData[1]->inWallObjects = {door};
            room->WallData[1]->inWallLightObjects = {picture};
            project->locationData.push_back(room);
        }
        return project;
    }

    void Open(const std::shared_ptr<SceneEntityData>& project) {
        bool isComplete = false;
        const engine::Object waiting;
        NetworkEvents::OnLoadComplete.Add(&waiting, [&] { isComplete = true; });
        builder.BuildSceneEntity(project);
        EXPECT_TRUE(home.application.Until([&] { return isComplete; }));
        home.application.Frames(3);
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

    WorldManager::Instance()->hierarchyIterator->CleanSceneHierarchy();
    project->locationData[0]->WallData[2]->verticesData = nullptr;
    project->locationData[1]->Object3dData[0]->assetId = "no longer sold";
    project->locationData[1]->VexaObject3dData[0]->shapeData = nullptr;
    Open(*ReadProjectFile(WriteProjectFile(project)));
    EXPECT_EQ(test::Home::Scene().GetLocationCount(), 1);
    EXPECT_EQ(test::Home::Scene().GetAllFloorAssetsWithoutLocation().Count(), 2)
        << "the furniture of the lost room";
    EXPECT_THAT(told, HasSubstr("Habitaciones: 1"));
    EXPECT_THAT(told, HasSubstr("Objetos: 2"));
}

TEST_F(DamagedProjectTest, RandomChangesNeitherCrashNorHang) {
    const Bytes sound = WriteProjectFile(MakeProject());
    std::mt19937 random(1);
    int opened = 0;
    for (int i = 0; i < 4000; ++i) {
        Bytes damaged = sound;
        for (uint32_t changes = random() % 4 + 1; changes > 0; --changes) {
            damaged[random() % damaged.size()] = static_cast<uint8_t>(random());
        }
        if (i % 10 == 0) damaged.resize(random() % damaged.size());
        const auto project = ReadProjectFile(damaged);
        EXPECT_EQ(project.error.empty(), *project != nullptr);
        if (!project || ++opened % 20 != 0) continue;
        Open(*project);
        WorldManager::Instance()->hierarchyIterator->CleanSceneHierarchy();
    }
    EXPECT_GT(opened, 1000);
}

}  // namespace
}  // namespace app
