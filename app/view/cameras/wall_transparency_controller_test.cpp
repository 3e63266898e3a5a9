#include "app/view/cameras/wall_transparency_controller.h"

#include <gtest/gtest.h>

#include "app/rooms/joining/wall_merged_entity_component.h"
#include "app/rooms/test_rooms.h"
#include "app/scene/shell/ceiling_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/static_resources.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Vector3;

class WallTransparency : public testing::Test, public test::Home {
protected:
    SceneCameraManager& manager = MakeScenery();
    WallTransparencyController& controller = *WorldManager::Instance()->m_wallTransparencyController;
    Location& room = Rectangle(0, 0, 4, 4);
    const std::vector<engine::Ref<WallEntity>> walls = room._sceneLocationNode->Walls().ToList();

    WallTransparency() {
        manager.SetMode(manager.orbitController.get(), false, false);
        application.Frames(2);
        for (const auto& wall : walls) {
            for (engine::MeshRenderer* face : wall->GetRenderers()) {
                face->SetMaterial(engine::Shared<engine::Material>::Make());
            }
        }
    }

    void LookFrom(Vector3 eye) {
        manager.Pose().SetPosition(eye);
        manager.Pose().LookAt({2, 1, 2});
        manager.orbitController->CheckMaterialTransparency();
        application.Seconds(1.4);
    }
    static float Opacity(const WallEntity& wall) {
        return wall.m_frontRenderer->SharedMaterial()->GetColor().a;
    }
    std::vector<float> Opacities() const {
        std::vector<float> all;
        for (const auto& wall : walls) all.push_back(Opacity(*wall));
        return all;
    }
};

TEST_F(WallTransparency, HidesTheWallsBeforeTheCamera) {
    LookFrom({-6, 5, -6});
    EXPECT_EQ(Opacities(), std::vector<float>({0, 1, 1, 0}));
    LookFrom({10, 5, 10});
    EXPECT_EQ(Opacities(), std::vector<float>({1, 0, 0, 1}));
    LookFrom({-3, 10, -3});  // over the walls
    EXPECT_EQ(Opacities(), std::vector<float>({1, 1, 1, 1}));
    EXPECT_EQ(walls[1]->m_frontRenderer->SharedMaterial()->GetBlendMode(), engine::BlendMode::Opaque);
}

TEST_F(WallTransparency, LeavesLowWallsAlone) {
    walls[0]->RebuildWallHeight(1, WallType::Exterior);
    LookFrom({-6, 5, -6});
    EXPECT_EQ(Opacity(*walls[0]), 1);
    EXPECT_EQ(Opacity(*walls[3]), 0);
}

TEST_F(WallTransparency, HidesBothWallsBetweenRooms) {
    Rectangle(0, 4, 4, 4);
    const auto others = WallMergedEntityComponent::GetMergedWalls(*walls[1]);
    ASSERT_EQ(others.size(), 1u);
    for (const Vector3 eye : {Vector3{2, 5, 14}, {2, 5, 4.5f}}) {
        LookFrom(eye);
        EXPECT_EQ(others[0]->m_isWallTransparent, walls[1]->m_isWallTransparent);
    }
}

TEST_F(WallTransparency, BelongsToTheWallWhateverItIsMadeOf) {
    const auto before = walls[0]->m_frontRenderer->SharedMaterial();
    LookFrom({-6, 5, -6});
    const auto faded = walls[0]->m_frontRenderer->SharedMaterial();
    walls[0]->SetNewFrontMaterial(engine::Shared<engine::Material>::Make());
    EXPECT_EQ(Opacity(*walls[0]), 0);

    // An undone change brings back the material that had faded.
    LookFrom({10, 5, 10});
    walls[0]->SetNewFrontMaterial(faded);
    EXPECT_EQ(Opacity(*walls[0]), 1);
    EXPECT_EQ(before->GetColor().a, 1);
}

TEST_F(WallTransparency, ShowsEverythingInsideARoom) {
    const auto& ground = StaticResources::Instance()->m_ground;
    const auto& ceiling = *room.GetCeiling()->Owner().GetBelow<engine::MeshRenderer>();
    LookFrom({-6, 2, -6});
    EXPECT_TRUE(ground->IsEnabled());
    EXPECT_EQ(ceiling.CastsShadows(), engine::ShadowCasting::Off);
    LookFrom({1, 1.7f, 1});
    EXPECT_FALSE(ground->IsEnabled());
    EXPECT_EQ(ceiling.CastsShadows(), engine::ShadowCasting::TwoSided);
    EXPECT_EQ(Opacities(), std::vector<float>({1, 1, 1, 1}));
}

}  // namespace app
