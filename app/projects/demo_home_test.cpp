// The demo home, from the cloud's shelf into the scene and back into a file.
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "app/catalogue/records/object_json.h"
#include "app/game_manager.h"
#include "app/net/web_api.h"
#include "app/projects/project_file.h"
#include "app/projects/scene_entity_data.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/rooms/location.h"
#include "app/scene/objects/object_3d_entity.h"
#include "app/scene/objects/wall_object_3d_entity.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "app/ui/popups/popup_events.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "app/world_manager.h"
#include "cloud/server.h"
#include "engine/io/json.h"
#include "engine/io/record_json.h"
#include "headless/application.h"

namespace app {
namespace {

using Json = nlohmann::ordered_json;
using engine::Bounds;
using engine::Vector3;
using testing::IsEmpty;

// Signs in as the demo account. Then the catalogue is there.
class Visitor : public engine::Component {
public:
    bool isReady = false;

    void OnCreated() override { UIEvents::OnPopupOpen.Add(this, &Visitor::Answer); }

private:
    void Answer(PopupType popup, const std::string&, const std::string&, const Options&) {
        if (popup == PopupType::PROJECT_SELECTOR) isReady = true;
        if (popup != PopupType::LOGIN) return;
        NetworkEvents::OnNetProcessFinish.Add(GameManager::Instance().Get(), &GameManager::EndLogin);
        WebApi::Instance()->LoginToServer(cloud::Options().demoEmail, cloud::Options().demoPassword);
    }
};

class DemoHomeTest : public testing::Test {
protected:
    // Filling its shelves takes a while.
    struct LocalCloud {
        headless::TestFolder folder;
        cloud::Server server{[this] {
            cloud::Options options;
            options.data = folder.path;
            options.passwordPasses = 1;
            return options;
        }()};
        const std::string address = "http://127.0.0.1:" + std::to_string(server.Start());
    };
    static void SetUpTestSuite() { localCloud = std::make_unique<LocalCloud>(); }
    static void TearDownTestSuite() { localCloud = nullptr; }
    static inline std::unique_ptr<LocalCloud> localCloud;

    DemoHomeTest() {
        application.network.home = localCloud->address;
        WorldManager::Instance()->CreateSceneHierarchy();
        MakeScenery();
        auto& visitor = engine::Scene::Make<Visitor>("Visitor");
        engine::SceneObject& core = engine::Scene::Create("Core");
        core.Add<WebApi>();
        core.Add<GameManager>();
        EXPECT_TRUE(application.Until([&] { return visitor.isReady; }));
        WebApi::Instance()->GetFileById("demo-home", [&](const std::optional<engine::Bytes>& file) {
            project = *ReadProjectFile(*file);
        });
        EXPECT_TRUE(application.Until([&] { return project != nullptr; }));
        Open();
    }

    static const SceneHierarchyIterator& Scene() { return *WorldManager::Instance()->hierarchyIterator; }

    void Open() {
        bool isComplete = false;
        NetworkEvents::OnLoadComplete.Add(&listener, [&] { isComplete = true; });
        builder.BuildSceneEntity(project);
        EXPECT_TRUE(application.Until([&] { return isComplete; }));
        application.Frames(30);  // the furniture follows, ten pieces a frame
        const auto isShown = [](const ObjectEntity& object) {
            return object.m_meshRenderer || !object.m_objectJson;
        };
        EXPECT_TRUE(application.Until([&] {
            for (ObjectEntity& object : Scene().GetAllFloorAssets()) {
                if (!isShown(object)) return false;
            }
            for (ObjectEntity& object : Scene().GetWallObject3dAssets()) {
                if (!isShown(object)) return false;
            }
            return true;
        }));
        NetworkEvents::OnLoadComplete.RemoveAll(&listener);
    }

    headless::Application application;
    engine::Object listener;
    SceneEntityDataBuilder builder;
    std::shared_ptr<SceneEntityData> project;
};

// --- What is in it ---

TEST_F(DemoHomeTest, ShowsWhatTheEditorCanDo) {
    int nested = 0, low = 0, boxes = 0, lamps = 0;
    for (Location& room : Scene().GetLocations()) {
        nested += room.GetContainer() != nullptr;
        low += room.GetLocationType() == LocationType::Exterior;
    }
    EXPECT_GE(Scene().GetLocationCount(), 6);
    EXPECT_EQ(nested, 1);
    EXPECT_EQ(low, 1);
    for (ObjectEntity& object : Scene().GetAllFloorAssets()) {
        boxes += !object.m_objectJson;
        lamps += object.GetLightData() != nullptr;
    }
    EXPECT_GE(boxes, 3);
    EXPECT_GE(lamps, 8);
    std::set<WallAssetTypes> kinds;
    for (WallObject3dEntity& object : Scene().GetWallObject3dAssets())
        kinds.insert(object.m_wallAssetTypeSelected);
    EXPECT_EQ(kinds.size(), 9u) << "all kinds that hang on walls or open them";
    EXPECT_GE(Scene().GetAllFloorAssets().Count() + Scene().GetAllWallAssets().Count(), 85);
}

// --- How it stands ---

std::string NameOf(ObjectEntity& object) {
    const Vector3 place = object.Pose().Position();
    return fmt::format("{} at {:.2f} {:.2f}",
                       object.m_objectJson ? std::string(object.m_objectJson->_id) : "box", place.x, place.z);
}

// Where a door opens, or the object itself.
Bounds Room(ObjectEntity& object) {
    const Bounds bounds = object.GetRendererBounds();
    const auto* onWall = dynamic_cast<const WallObject3dEntity*>(&object);
    if (!onWall || onWall->m_wallAssetTypeSelected != WallAssetTypes::puerta) return bounds;
    const float side = std::max(bounds.Size().x, bounds.Size().z);
    return Bounds::Around(bounds.Center() - object.Pose().Forward() * (side / 2),
                          {side, bounds.Size().y, side});
}

bool Overlap(const Bounds& a, const Bounds& b) {
    constexpr float TOUCH = 0.011f;
    return a.min.x + TOUCH < b.max.x && b.min.x + TOUCH < a.max.x && a.min.y + TOUCH < b.max.y &&
           b.min.y + TOUCH < a.max.y && a.min.z + TOUCH < b.max.z && b.min.z + TOUCH < a.max.z;
}

TEST_F(DemoHomeTest, NothingStandsInTheWay) {
    std::vector<std::pair<std::string, Bounds>> things, walls;
    for (WallEntity& wall : Scene().GetWalls()) {
        const Vector3 start = wall.m_startVertex->GetPosition(), end = wall.m_endVertex->GetPosition();
        const Vector3 size{std::fabs(end.x - start.x) + wall.width, 2,
                           std::fabs(end.z - start.z) + wall.width};
        walls.emplace_back("a wall", Bounds::Around((start + end) / 2 + Vector3::Up(), size));
    }
    std::vector<std::string> wrong;
    const auto check = [&](ObjectEntity& object, const auto& others) {
        for (const auto& [name, bounds] : others) {
            if (Overlap(Room(object), bounds)) wrong.push_back(NameOf(object) + " in " + name);
        }
    };
    const auto belongsThere = [](const std::string& name) {  // on rugs, at tables, before doors
        return name.starts_with("alfombra") || name.starts_with("silla") || name.starts_with("cortina");
    };
    for (ObjectEntity& object : Scene().GetAllFloorAssets()) {
        check(object, walls);
        if (belongsThere(NameOf(object))) continue;
        check(object, things);
        things.emplace_back(NameOf(object), Room(object));
    }
    for (WallObject3dEntity& object : Scene().GetWallObject3dAssets()) {
        if (belongsThere(NameOf(object))) continue;
        check(object, things);
        things.emplace_back(NameOf(object), Room(object));
    }
    EXPECT_THAT(wrong, IsEmpty());
}

// --- Saving ---

// What a project says, value by value. The ids are new each time it is saved.
using Values = std::vector<std::pair<std::string, Json>>;

void List(const std::string& path, const Json& value, Values& values) {
    if (!value.is_structured()) {
        values.emplace_back(path, value);
        return;
    }
    for (const auto& [key, item] : value.items()) {
        if (key != "id") List(path + "/" + key, item, values);
    }
}

Values Describe(const SceneEntityData& project) {
    Values values;
    List("", Json::parse(engine::WriteJson(project)), values);
    return values;
}

TEST_F(DemoHomeTest, ReopensAsItWasSaved) {
    const auto collect = [] {
        auto saved = SceneEntityData::Make();
        saved->SetLocationData(Scene().GetLocations().ToList());
        saved->SetObject3dDataDetached(Scene().GetAllFloorAssetsWithoutLocation().ToList());
        saved->directionalLightData = WorldManager::Instance()->m_dirLightController->GetData();
        return saved;
    };
    const auto saved = collect();
    const Values before = Describe(*saved);
    project = *ReadProjectFile(WriteProjectFile(saved));
    EXPECT_EQ(project->damagedObjects, 0);
    WorldManager::Instance()->hierarchyIterator->CleanSceneHierarchy();
    application.Frames(2);
    Open();
    const Values after = Describe(*collect());
    ASSERT_EQ(after.size(), before.size());
    for (size_t i = 0; i < before.size(); ++i) {
        const auto& [path, value] = before[i];
        ASSERT_EQ(after[i].first, path);
        if (value.is_number()) {
            EXPECT_NEAR(after[i].second.get<double>(), value.get<double>(), 1e-3) << path;
        } else {
            EXPECT_EQ(after[i].second, value) << path;
        }
    }
}

}  // namespace
}  // namespace app
