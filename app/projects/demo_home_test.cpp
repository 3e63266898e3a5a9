// The demo home, from the cloud's shelf into the scene and back into a file.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/game_manager.h"
#include "app/core/ui_events.h"
#include "app/core/world_manager.h"
#include "app/net/web_api.h"
#include "app/projects/project_file.h"
#include "app/projects/scene_entity_data.h"
#include "app/projects/scene_entity_data_builder.h"
#include "app/rooms/location.h"
#include "app/scene/object_3d_entity.h"
#include "app/scene/wall_entity.h"
#include "app/scene/wall_object_3d_entity.h"
#include "app/view/directional_light_controller.h"
#include "app/view/scenery.h"
#include "cloud/server.h"
#include "headless/application.h"

namespace app {
namespace {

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
    DemoHomeTest() {
        application.network.home = "http://127.0.0.1:" + std::to_string(server.Start());
        WorldManager::Instance()->CreateSceneHierarchy();
        MakeScenery();
        auto& visitor = engine::Scene::Make<Visitor>("Visitor");
        engine::SceneObject& core = engine::Scene::Create("Core");
        core.Add<WebApi>();
        core.Add<GameManager>();
        EXPECT_TRUE(application.Until([&] { return visitor.isReady; }));
    }

    std::shared_ptr<SceneEntityData> Download() {
        std::shared_ptr<SceneEntityData> project;
        WebApi::Instance()->GetFileById("demo-home", [&](const std::optional<engine::Bytes>& file) {
            project = *ReadProjectFile(*file);
        });
        application.Until([&] { return project != nullptr; });
        return project;
    }
    void Open(const std::shared_ptr<SceneEntityData>& project) {
        bool isComplete = false;
        NetworkEvents::OnLoadComplete.Add(&listener, [&] { isComplete = true; });
        builder.BuildSceneEntity(project);
        EXPECT_TRUE(application.Until([&] { return isComplete; }));
        application.Frames(10);
    }

    headless::TestFolder folder;
    cloud::Server server{[this] {
        cloud::Options options;
        options.data = folder.path / "cloud";
        options.passwordPasses = 1;
        return options;
    }()};
    headless::Application application;
    engine::Object listener;
    SceneEntityDataBuilder builder;
};

TEST_F(DemoHomeTest, Stands) {
    const auto project = Download();
    Open(project);
    const SceneHierarchyIterator& scene = *WorldManager::Instance()->hierarchyIterator;
    EXPECT_EQ(scene.GetLocationCount(), 7);
    for (WallObject3dEntity& o : scene.GetWallObject3dAssets()) printf("%s\n", o.Owner().name.c_str());
    printf("%d %d %d %d\n", scene.GetAssets().Count(), scene.GetAllFloorAssets().Count(), scene.GetWallObject3dAssets().Count(), scene.GetAllFloorAssetsWithoutLocation().Count());
}

}  // namespace
}  // namespace app
