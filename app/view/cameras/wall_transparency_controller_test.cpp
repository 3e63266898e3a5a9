/*
 * Checks on a room of 4 by 4 m what is faded, hidden or shown from various camera positions,
 * mostly by the alpha of the materials. The fixture builds scenery and room, puts the orbit camera
 * in charge and looks over the walls, so each test starts with all of them opaque. Tests then move
 * the camera with LookFrom, which also waits until the fades are done, or switch modes and let
 * time pass themselves. Results come in the order of the room's walls: those at x = 0, z = 4, x =
 * 4 and z = 0.
 */
#include "app/view/cameras/wall_transparency_controller.h"

#include <gtest/gtest.h>

#include <set>

#include "app/commands/job_manager.h"
#include "app/commands/location_removal_job_command.h"
#include "app/editing/edition_manager.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/records/molding_data.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/static_resources.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Vector3;

static constexpr WallMoldings::Place baseboard{MoldingKind::Baseboard, true},
    cornice{MoldingKind::CeilingCornice, true};

class WallTransparency : public testing::Test, public test::Home {
protected:
    SceneCameraManager& manager = MakeScenery();
    WallTransparencyController& controller = *Scenery::Instance().m_wallTransparencyController;
    Location& room = Rectangle(0, 0, 4, 4);
    const std::vector<engine::Ref<WallEntity>> walls = room._sceneLocationNode->Walls().ToList();

    WallTransparency() {
        manager.SetMode(manager.orbitController.get(), false, false);
        application.Frames(2);
        LookFrom({-3, 10, -3});  // over the walls
        for (const auto& wall : walls) {
            for (engine::MeshRenderer* face : wall->GetRenderers()) {
                // Each face gets a material of its own, so that one wall's opacity can't be
                // mistaken for another's. This happens while nothing is faded.
                face->SetMaterial(engine::Shared<engine::Material>::Make());
            }
        }
    }

    // The camera always turns to the middle of the room, at a height of 1 m. The check is asked
    // for directly, and the 1.4 seconds let slow fades reach 0 or 1, which is why tests can
    // compare opacities exactly.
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

TEST_F(WallTransparency, NoCeilingIsSeenFromAbove) {
    // buildHeight is shared by everything, so the usual value is kept and put back at the end.
    // EXPECT, unlike ASSERT, goes on after a failure and so always gets there.
    const float usual = std::exchange(BuildMeasures::buildHeight, 2.7f);
    const auto& frame = *room.GetCeiling()->Owner().FindChild("Ceiling Frame")->Get<engine::MeshRenderer>();
    for (const float height : {2.0f, 2.8f, 3.5f}) {
        // All three eyes are outside, at x = -2. The frame shows from 2.0 and is gone from 2.8 and
        // 3.5, on either side of the 2.7 set above.
        LookFrom({-2, height, 2});
        EXPECT_EQ(frame.IsEnabled(), height < 2.7f) << height;
    }
    BuildMeasures::buildHeight = usual;
}

TEST_F(WallTransparency, HidesTheWallsBeforeTheCamera) {
    LookFrom({-6, 5, -6});
    // From the corner at negative x and z, the walls at x = 0 and z = 0 are in front, which are
    // the first and the last. The opposite corner gives the other two.
    EXPECT_EQ(Opacities(), std::vector<float>({0, 1, 1, 0}));
    LookFrom({10, 5, 10});
    EXPECT_EQ(Opacities(), std::vector<float>({1, 0, 0, 1}));
    LookFrom({-3, 10, -3});  // over the walls
    EXPECT_EQ(Opacities(), std::vector<float>({1, 1, 1, 1}));
    // Alpha 1 isn't enough: a wall that has come back must also be drawn as opaque again, not as a
    // blended surface.
    EXPECT_EQ(walls[1]->m_frontRenderer->SharedMaterial()->GetBlendMode(), engine::BlendMode::Opaque);
}

// A trackpad's wheel runs on after the finger has gone to the camera bar.
TEST_F(WallTransparency, HidesNoneInThePlanHoweverOneComesThere) {
    LookFrom({-6, 5, -6});
    manager.SetIdleState();
    // Sent before any frame runs after the change of state, so the wheel's zoom meets a camera
    // that has just been left.
    application.engine.Receive(engine::WheelEvent{{700, 400}, 1, false});
    application.Seconds(3);
    EXPECT_EQ(Opacities(), std::vector<float>({1, 1, 1, 1}));
}

// What lies hidden within other walls would shine through their faces.
TEST_F(WallTransparency, ShowsTheEndsOfWallsOnlyBesideFadedOnes) {
    const auto size = [](const WallEntity& wall) {
        return wall.m_frameRenderer->GetMesh()->Triangles().size();
    };
    // The wall at z = 4 stays opaque from the next position, while its neighbour at x = 0 fades
    // and bares its end. More triangles mean that the end has been built; the same count as before
    // means that it is closed again.
    const size_t closed = size(*walls[1]);
    LookFrom({-6, 5, -6});
    EXPECT_GT(size(*walls[1]), closed);
    LookFrom({-3, 10, -3});
    EXPECT_EQ(size(*walls[1]), closed);
}

TEST_F(WallTransparency, LeavesLowWallsAlone) {
    // At a height of 1 the wall no longer reaches the ceiling. The wall at z = 0, still of full
    // height, shows that the camera does make walls fade from here.
    walls[0]->RebuildWallHeight(1, WallType::Exterior);
    LookFrom({-6, 5, -6});
    EXPECT_EQ(Opacity(*walls[0]), 1);
    EXPECT_EQ(Opacity(*walls[3]), 0);
}

TEST_F(WallTransparency, HidesBothWallsBetweenRooms) {
    Rectangle(0, 4, 4, 4);
    const auto others = WallMergedEntityComponent::GetMergedWalls(*walls[1]);
    // Stops the test here if the walls haven't merged, as others[0] wouldn't exist below.
    ASSERT_EQ(others.size(), 1u);
    // One eye is beyond the second room, the other above it, only half a metre from the shared
    // wall. Just the agreement of both walls is checked, not which state they are in.
    for (const Vector3 eye : {Vector3{2, 5, 14}, {2, 5, 4.5f}}) {
        LookFrom(eye);
        EXPECT_EQ(others[0]->GetWallVisibility().m_isWallTransparent,
                  walls[1]->GetWallVisibility().m_isWallTransparent);
    }
}

TEST_F(WallTransparency, BelongsToTheWallWhateverItIsMadeOf) {
    const auto before = walls[0]->m_frontRenderer->SharedMaterial();
    LookFrom({-6, 5, -6});
    const auto faded = walls[0]->m_frontRenderer->SharedMaterial();
    walls[0]->SetNewFrontMaterial(engine::Shared<engine::Material>::Make());
    // No time passes after the new material is set: it has to take on the wall's state at once,
    // without a fade.
    EXPECT_EQ(Opacity(*walls[0]), 0);

    // An undone change brings back the material that had faded.
    LookFrom({10, 5, 10});
    walls[0]->SetNewFrontMaterial(faded);
    EXPECT_EQ(Opacity(*walls[0]), 1);
    // The material that the wall had at first was never altered itself; fading works on another
    // one.
    EXPECT_EQ(before->GetColor().a, 1);
}

// From every side, whatever of a wall has come or changed meanwhile goes with the wall.
TEST_F(WallTransparency, TakesAlongWhateverHangsOnTheWallAndWhenever) {
    const auto make = [] { return engine::Shared<engine::Material>::Make(); };
    // Collects the different alphas of faces, moldings and attached objects. A set with a single
    // value proves that everything on the wall agrees, and one with 0 and 1 that something was
    // left behind or hidden on its own.
    const auto opacities = [](const WallEntity& wall) {
        std::set<float> all;
        const auto add = [&](const engine::MeshRenderer& surface) {
            for (const auto& material : surface.SharedMaterials()) all.insert(material->GetColor().a);
        };
        for (const engine::MeshRenderer* face : wall.GetRenderers()) add(*face);
        for (const auto place : {baseboard, cornice}) {
            for (const auto& piece : wall.GetWallMoldings()->GetMolding(place)->GetSections())
                add(*piece.moldingObjectRenderer);
        }
        for (const auto& object : wall.GetWallAssets().GetAllAttachedWallObjects())
            add(*object->m_meshRenderer);
        return all;
    };
    const auto look = [&] {
        // The four eyes stand off the four corners, so each wall is seen both from its own side
        // and from the opposite one.
        for (const Vector3 eye : {Vector3{-6, 5, -6}, {-6, 5, 10}, {10, 5, 10}, {10, 5, -6}}) {
            LookFrom(eye);
            for (const auto& wall : walls) {
                const bool isHidden = wall->GetWallVisibility().m_isWallTransparent;
                EXPECT_EQ(opacities(*wall), std::set<float>({isHidden ? 0.0f : 1.0f}));
            }
        }
    };
    // Two walls are faded when the cornices arrive, so new pieces have to join walls in either
    // state.
    LookFrom({-6, 5, -6});
    for (const auto& wall : walls)
        wall->GetWallMoldings()->SetMoldingId(cornice, MoldingsId::ceilingCorniceCurve);
    look();
    for (const auto& wall : walls) {
        wall->GetWallMoldings()->SetMaterial(baseboard, make());
        wall->GetWallMoldings()->SetMaterial(cornice, make());
        wall->SetNewFrontMaterial(make());
    }
    look();
    // A picture goes from a faded wall to one that isn't.
    auto& picture = test::Hang(test::Product("cuadros", 500, 500, 30), *walls[0], {0.05f, 1, 2});
    auto& model = engine::Scene::Create("Model", &picture.Owner());
    // Apply reaches an object through m_meshRenderer, so the picture gets a surface with its own
    // material to be read by the check.
    picture.m_meshRenderer = model.Add<engine::MeshRenderer>(engine::Mesh::Quad({1, 1}), make());
    look();
    LookFrom({-6, 5, -6});
    walls[0]->GetWallAssets().HandOver(picture, *walls[2]);
    // Read right after the handover: the picture was faded with the wall at x = 0 and has to be
    // opaque on the one at x = 4 without waiting.
    EXPECT_EQ(opacities(*walls[2]), std::set<float>({1}));
    // The plan hides cornices only.
    manager.SetMode(manager.panController.get(), false, false);
    application.Seconds(3);
    // The 0 is the cornice and the 1 everything else on the same wall.
    EXPECT_EQ(opacities(*walls[2]), std::set<float>({0, 1}));
    manager.SetMode(manager.orbitController.get(), false, false);
    look();
}

// The room was taken out in another view, with faded walls or hidden cornices.
TEST_F(WallTransparency, ARoomThatComesBackLooksAsIfItHadBeenThere) {
    for (const auto& wall : walls)
        wall->GetWallMoldings()->SetMoldingId(cornice, MoldingsId::ceilingCorniceCurve);
    const auto cornices = [&] {
        std::set<float> all;
        for (const auto& wall : walls) {
            for (const auto& piece : wall->GetWallMoldings()->GetMolding(cornice)->GetSections())
                all.insert(piece.moldingObjectRenderer->SharedMaterial()->GetColor().a);
        }
        return all;
    };
    // Casts a ray from 20 m above the first wall's start corner straight down and hits only what
    // is on the TopView layer. The corner can be picked in the plan but not in the orbit view.
    const auto canPickCorner = [&] {
        const Vector3 corner = walls[0]->m_startVertex->GetPosition();
        return engine::Physics::Raycast({corner + Vector3::Up() * 20, Vector3::Down()}, engine::INFINITE,
                                        engine::Layers::Mask({"TopView"}))
            .has_value();
    };
    const auto see = [&](CameraBaseState* mode) {
        manager.SetMode(mode, false, false);
        application.Seconds(3);
    };
    LookFrom({-6, 5, -6});
    // Taken out while two of its walls are faded. The plan then makes all walls opaque without
    // reaching these, so they must be put right when they return.
    LocationRemovalJobCommand::Park(room);
    see(manager.panController.get());
    LocationRemovalJobCommand::BringBack(room);
    application.Seconds(3);
    EXPECT_EQ(Opacities(), std::vector<float>({1, 1, 1, 1}));
    EXPECT_EQ(cornices(), std::set<float>({0}));
    EXPECT_TRUE(canPickCorner());

    // Now the other way round: the room leaves the plan with hidden cornices and comes back to a
    // view that shows them.
    LocationRemovalJobCommand::Park(room);
    see(manager.orbitController.get());
    LookFrom({2, 1.5f, -6});
    LocationRemovalJobCommand::BringBack(room);
    application.Seconds(3);
    EXPECT_EQ(cornices(), std::set<float>({1}));
    EXPECT_FALSE(canPickCorner());
}

TEST_F(WallTransparency, FollowsEveryEdit) {
    EditionManager::Instance();
    // This room covers z from -4 to 0, between the camera at z = -9 and the wall at z = 0. Its far
    // wall at z = -4 blocks the view of the one that is checked.
    Location& before = Rectangle(0, -4, 4, 4);
    LookFrom({2, 3, -9});
    EXPECT_EQ(Opacity(*walls[3]), 1) << "the other room's wall is in the way";
    const auto removal = std::make_shared<LocationRemovalJobCommand>(before);
    JobManager::Instance()->AddJob(removal);
    application.Seconds(1.4);
    // The camera hasn't moved since LookFrom, so the removal and its undoing must themselves cause
    // a new look at the walls.
    EXPECT_EQ(Opacity(*walls[3]), 0);
    JobManager::Instance()->UndoJob();
    application.Seconds(1.4);
    EXPECT_EQ(Opacity(*walls[3]), 1);
}

// Faded walls have materials of their own.
TEST_F(WallTransparency, LeavesNoTracesInThePlan) {
    const auto section = [](const WallEntity& wall) {
        // Compares colours rather than material objects, because walls that have faded may show
        // the same colour through different ones.
        return wall.m_frameRenderer->SharedMaterial()->GetColor().ToHex();
    };
    Location& other = Rectangle(10, 0, 4, 4);
    // In front of the second room, so that some of its walls are faded at the moment the plan
    // opens.
    LookFrom({12, 3, -5});
    manager.SetMode(manager.panController.get(), false, false);
    application.Seconds(2);
    for (const auto& wall : other.GetLocationBehaviour()->GetWallList())
        EXPECT_EQ(section(*wall), section(test::WallOf(other, 1)));
}

TEST_F(WallTransparency, OnlyThePlanCutsThroughLowWalls) {
    Location& terrace = Rectangle(10, 0, 4, 4);
    WallEntity &high = test::WallOf(terrace, 0), &low = test::WallOf(terrace, 1);
    const auto hasSameTop = [&] {
        // Compares the material objects themselves: both walls have the same top only if they
        // share one.
        return low.m_frameRenderer->SharedMaterial() == high.m_frameRenderer->SharedMaterial();
    };
    WallTypeController::SetWallType(WallType::Exterior, low);
    EXPECT_FALSE(hasSameTop());
    manager.SetMode(manager.panController.get(), false, false);
    application.Seconds(2);
    EXPECT_TRUE(hasSameTop());
    manager.SetMode(manager.orbitController.get(), false, false);
    application.Seconds(2);
    EXPECT_FALSE(hasSameTop());
    // Back at the default type, the wall shares its top with the high one in the orbit view as
    // well, so the difference came from its type alone.
    WallTypeController::SetWallType(WallType::Default, low);
    EXPECT_TRUE(hasSameTop());
}

TEST_F(WallTransparency, ShowsEverythingInsideARoom) {
    const auto& ground = StaticResources::Instance()->m_ground;
    const auto& ceiling = *room.GetCeiling()->Owner().GetBelow<engine::MeshRenderer>();
    // Low enough to be inside but with no floor beneath, so this counts as outside. The next eye,
    // at 1.7 m over the room's floor, meets both conditions.
    LookFrom({-6, 2, -6});
    EXPECT_TRUE(ground->IsEnabled());
    EXPECT_EQ(ceiling.CastsShadows(), engine::ShadowCasting::Off);
    LookFrom({1, 1.7f, 1});
    EXPECT_FALSE(ground->IsEnabled());
    EXPECT_EQ(ceiling.CastsShadows(), engine::ShadowCasting::TwoSided);
    EXPECT_EQ(Opacities(), std::vector<float>({1, 1, 1, 1}));
}

}  // namespace app
