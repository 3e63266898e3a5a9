#include "app/view/light/window_lights.h"

#include <gtest/gtest.h>

#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/wall_entity.h"
#include "app/view/scenery.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Light;
using engine::Vector3;

class WindowLightsTest : public testing::Test, public test::Home {
protected:
    WindowLightsTest() { MakeScenery(); }

    static WallObject3dEntity& Hang(const char* kind, engine::BlendMode look, WallEntity& wall,
                                    Vector3 place) {
        WallObject3dEntity& object = test::Hang(test::Product(kind, 1200, 1400, 100), wall, place);
        auto material = engine::Shared<engine::Material>::Make();
        material->SetBlendMode(look);
        const Vector3 middle{0, 0.7f, 0};
        engine::SceneObject& model = engine::Scene::Create("Model", &object.Owner());
        model.pose.SetLocalPosition(middle);
        object.m_meshRenderer =
            model.Add<engine::MeshRenderer>(engine::Mesh::Box({1.2f, 1.4f, 0.1f}), std::move(material));
        return object;
    }
    static const Light* LightOf(const WallObject3dEntity& object) { return object.Owner().GetBelow<Light>(); }
};

TEST_F(WindowLightsTest, BringTheSkyIntoRooms) {
    Location &room = Rectangle(0, 0, 4, 4), &next = Rectangle(4, 0, 4, 4);
    const auto& near = Hang("ventana", engine::BlendMode::Transparent, test::WallOf(room, 3), {1, 0.9f, 0});
    const auto& far = Hang("ventana", engine::BlendMode::Transparent, test::WallOf(next, 1), {6, 0.9f, 4});
    const auto& door = Hang("puerta", engine::BlendMode::Opaque, test::WallOf(room, 3), {3, 0, 0});
    const auto& between =
        Hang("ventana", engine::BlendMode::Transparent, test::WallOf(room, 2), {4, 0.9f, 2});

    auto& lights = *WorldManager::Instance()->Get<WindowLights>();
    lights.Shine();
    for (const auto& [window, inward] : {std::pair{&near, Vector3{0, 0, 1}}, {&far, Vector3{0, 0, -1}}}) {
        const Light* light = LightOf(*window);
        ASSERT_TRUE(light);
        EXPECT_EQ(light->Kind(), engine::LightKind::Window);
        EXPECT_NEAR(Vector3::Distance(light->Pose().Forward(), inward), 0, 1e-5f);
        EXPECT_NEAR(
            Vector3::Distance(light->Pose().Position(), window->Pose().Position() + Vector3::Up() * 0.7f), 0,
            1e-4f);
        EXPECT_NEAR(light->Size().x, 1.2f, 1e-4f);
        EXPECT_NEAR(light->Size().y, 1.4f, 1e-4f);
    }
    EXPECT_FALSE(LightOf(door)) << "it has no glass";
    EXPECT_FALSE(LightOf(between)) << "there is no sky behind it";

    const Light* light = LightOf(near);
    const auto& late = Hang("ventana", engine::BlendMode::Transparent, test::WallOf(room, 1), {1, 0.9f, 4});
    lights.Shine();
    EXPECT_TRUE(LightOf(late));
    EXPECT_EQ(LightOf(near), light);

    lights.Fade();
    application.Frames();
    EXPECT_FALSE(LightOf(near));
    EXPECT_FALSE(LightOf(late));
}

}  // namespace app
