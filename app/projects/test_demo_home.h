// The demo home, from the cloud's shelf into the scene, for tests.
#pragma once

#include <gtest/gtest.h>

#include "app/editing/edition_manager.h"
#include "app/game_manager.h"
#include "app/home/objects/object_entity.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/world_manager.h"
#include "app/net/web_api.h"
#include "app/projects/project_file.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/ui/events/popup_events.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "cloud/test_cloud.h"
#include "engine/io/json.h"
#include "engine/io/record_json.h"
#include "headless/application.h"

namespace app {

// What a project says, value by value. The ids are new each time it is saved.
using Json = nlohmann::ordered_json;
using Values = std::vector<std::pair<std::string, Json>>;

inline void List(const std::string& path, const Json& value, Values& values) {
    if (!value.is_structured()) {
        values.emplace_back(path, value);
        return;
    }
    for (const auto& [key, item] : value.items()) {
        if (key != "id") List(path + "/" + key, item, values);
    }
}

inline Values Describe(const SceneEntityData& project) {
    Values values;
    List("", Json::parse(engine::WriteJson(project)), values);
    return values;
}

inline void ExpectSame(const Values& actual, const Values& expected) {
    for (size_t i = 0; i < std::min(actual.size(), expected.size()); ++i) {
        const auto& [path, value] = expected[i];
        ASSERT_EQ(actual[i].first, path);
        if (value.is_number()) {
            EXPECT_NEAR(actual[i].second.get<double>(), value.get<double>(), 1e-3) << path;
        } else {
            EXPECT_EQ(actual[i].second, value) << path;
        }
    }
    EXPECT_EQ(actual.size(), expected.size());
}

// Signs in as the demo account. Then the catalogue is there.
class Visitor : public engine::Component {
public:
    bool isReady = false;

    void OnCreated() override { UIEvents::OnPopupOpen.Add(this, &Visitor::Answer); }

private:
    void Answer(PopupType popup, const std::string&, const std::string&, const Options&) {
        if (popup == PopupType::PROJECT_SELECTOR) isReady = true;
        if (popup != PopupType::LOGIN) return;
        WebApi::Instance()->LoginToServer(cloud::Options().demoEmail, cloud::Options().demoPassword);
    }
};

class DemoHomeTest : public testing::Test {
protected:
    // Filling its shelves takes a while.
    static void SetUpTestSuite() { service = std::make_unique<cloud::TestCloud>(); }
    static void TearDownTestSuite() { service = nullptr; }
    static inline std::unique_ptr<cloud::TestCloud> service;

    DemoHomeTest() {
        application.network.home = service->address;
        EditionManager::Instance();  // gives what is built its abilities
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

    static std::shared_ptr<SceneEntityData> Collect() {
        auto saved = SceneEntityData::Make();
        saved->SetLocationData(Scene().GetLocations().ToList());
        saved->SetObject3dDataDetached(Scene().GetAllFloorAssetsWithoutLocation().ToList());
        saved->directionalLightData = Scenery::Instance().m_dirLightController->GetData();
        return saved;
    }

    headless::Application application;
    engine::Object listener;
    SceneEntityDataBuilder builder;
    std::shared_ptr<SceneEntityData> project;
};

}  // namespace app
