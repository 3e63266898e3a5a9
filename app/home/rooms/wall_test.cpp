/*
 * Builds small rooms, changes them or hangs products on their walls, and reads the result back
 * from the meshes, colliders and poses. Products are given in millimetres, everything else in
 * metres. The expected numbers come from a wall 0.1 thick and 3.2 high, whose faces run a
 * millimetre past the edge where they meet the next one. Openings are checked by the surface that
 * a face loses, and for a window also by rays through both faces. The last test is about plain
 * distances and needs no room.
 */
#include <gtest/gtest.h>

#include "app/home/rooms/math_utils.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/wall_visibility.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/mesh_collider.h"
#include "engine/physics/physics.h"

namespace app::test {
namespace {

using engine::Bounds;
using engine::Mesh;
using engine::Vector3;

// A hundredth of the millimetre by which faces overlap, so that a lost overlap is noticed.
constexpr float SMALL = 1e-5f;

// Whether one can look through both faces there.
bool IsOpen(const WallEntity& wall, float along, float height) {
    Vector3 point = wall.m_startVertex->GetPosition() + wall.GetWallDirection() * along;
    point.y = height;
    // Puts the face alone on a layer of its own and casts a ray at it from one metre outside,
    // against its normal. Other colliders of the scene, such as those of the wall itself, cannot
    // be hit.
    const auto misses = [&](const engine::Ref<engine::MeshRenderer>& face) {
        const auto shape = engine::Shared<Mesh>(face->GetMesh());
        engine::SceneObject& object = engine::Scene::Create("Probe");
        object.SetLayer(engine::Layers::Index("Probe"));
        object.Add<engine::MeshCollider>(shape);
        const Vector3 outward = shape->Normals()[0];
        const bool isMissed =
            !engine::Physics::Raycast({point + outward, -outward}, 2, engine::Layers::Mask({"Probe"}));
        // At once, or the ray for the back face could still hit the probe of the front.
        engine::Scene::DestroyNow(&object);
        return isMissed;
    };
    const bool front = misses(wall.m_frontRenderer), back = misses(wall.m_backRenderer);
    // An opening goes through the whole wall, so a hole in just one face is a failure wherever
    // this is called.
    EXPECT_EQ(front, back);
    return front;
}

// The far wall of a room whose near side is the x axis: it runs from (0, 0) to (4, 0).
WallEntity& WallAlongX(Home& home) {
    // Its front looks to -z, into the room, and is therefore the shorter face: 3.902 m against
    // 4.102 m for the back.
    return WallOf(home.Build({{0, 0, 0}, {4, 0, 0}, {4, 0, -3}, {0, 0, -3}}), 0);
}

// --- Shape ---

TEST(Wall, HasTwoFacesAFrameAndColliders) {
    Home home;
    WallEntity& wall = WallAlongX(home);
    for (const bool isFront : {true, false}) {
        const Mesh& face = *(isFront ? wall.m_frontRenderer : wall.m_backRenderer)->GetMesh();
        const Bounds& bounds = face.LocalBounds();
        // From one neighbour's face to the other's, and a millimetre beyond.
        EXPECT_NEAR(bounds.min.x, isFront ? 0.049f : -0.051f, SMALL);
        EXPECT_NEAR(bounds.max.x, isFront ? 3.951f : 4.051f, SMALL);
        EXPECT_NEAR(bounds.min.z, isFront ? -0.05f : 0.05f, SMALL);
        EXPECT_NEAR(bounds.max.y, 3.2f, SMALL);
        EXPECT_EQ(face.Normals()[0], isFront ? Vector3::Back() : Vector3::Forward());
        // The picture is measured in metres along the wall and up.
        for (size_t i = 0; i < face.Vertices().size(); ++i) {
            EXPECT_EQ(face.Uv()[i], (engine::Vector2{face.Vertices()[i].x, face.Vertices()[i].y}));
        }
    }
    EXPECT_NEAR(SurfaceOf(*wall.m_frontRenderer->GetMesh()), 3.902f * 3.2f, 1e-4f);

    const engine::Transform& core = wall.m_wallColliderObject->pose;
    EXPECT_EQ(core.Position(), (Vector3{2, 1.6f, 0}));
    EXPECT_NEAR(core.LocalScale().x, 0.09f, SMALL);
    EXPECT_NEAR(core.LocalScale().y, 3.1f, SMALL);
    EXPECT_NEAR(core.LocalScale().z, 3.5f, SMALL);
    // The collider on top starts at -0.049 and leaves out 2.5 widths: -0.049 + 0.25 = 0.201. The
    // other end mirrors this.
    EXPECT_EQ(wall.originalBounds.min, (Vector3{0.201f, 3.2f, -0.05f}));
    EXPECT_EQ(wall.originalBounds.max, (Vector3{3.799f, 3.2f, 0.05f}));
    EXPECT_EQ(wall.facesCenterPoints[0], (Vector3{2, 3.2f, -0.05f}));
}

// Where rooms lie side by side, a partition ends at a wall that goes straight on. What reaches into that wall
// shines through its face.
TEST(Wall, EndsAtTheFaceOfWhatGoesStraightOn) {
    Home home;
    const Location& hall = home.Rectangle(0, -3, 8, 3);
    Location& left = home.Rectangle(0, 0, 4, 3);
    const WallEntity& partition = WallOf(left, 2);
    const auto nearEnd = [&] { return partition.m_frontRenderer->GetMesh()->LocalBounds().min.z; };
    // The second round starts after the right room has gone, and shows that its removal has left
    // the partition and the hall's walls as they were.
    for (int i = 0; i < 2; ++i) {
        EXPECT_NEAR(nearEnd(), 0.049f, SMALL);
        Location& right = home.Rectangle(4, 0, 4, 3);
        EXPECT_NEAR(nearEnd(), 0.049f, SMALL);
        // The hall's walls meet at the partition, without a gap.
        const auto walls = hall.GetLocationGraph().GetWallsInSequence();
        ASSERT_EQ(walls.size(), 5u);
        // Two walls in line each run a millimetre past the corner at x = 4, so their faces overlap
        // by two.
        EXPECT_NEAR(walls[1]->m_frontRenderer->GetMesh()->LocalBounds().max.x, 4.001f, SMALL);
        EXPECT_NEAR(walls[2]->m_frontRenderer->GetMesh()->LocalBounds().min.x, 3.999f, SMALL);
        right.DestroyMe();
    }
    // Hidden walls leave the corner to the others.
    WallOf(left, 3).GetWallVisibility().SetHideWall();
    for (const int wall : {1, 2}) WallOf(hall, wall).GetWallVisibility().SetHideWall();
    // With nothing left to meet, the wall ends half its width beyond the corner at z = 0, and
    // without the extra millimetre.
    EXPECT_NEAR(nearEnd(), -0.05f, SMALL);
}

TEST(Wall, MeetsTheNextOneInAnEdgeAlsoAtASharpCorner) {
    Home home;
    // Its corner at the origin has 45 degrees.
    const WallEntity& wall = WallOf(home.Build({{0, 0, 0}, {3, 0, 3}, {4, 0, 3}, {4, 0, 0}}), 3);
    const float outer = wall.m_backRenderer->GetMesh()->LocalBounds().min.x;
    // The outer faces meet on the line that halves the angle: 0.05 / tan(22.5°) = 0.1207 past the
    // corner, and the millimetre on top. The cosine of this turn is -0.707, still above the -0.9
    // below which walls end bluntly instead.
    EXPECT_NEAR(outer, -0.05f / std::tan(22.5f / engine::DEGREES) - 0.001f, SMALL);
}

TEST(Wall, TypeGoesWithItsHeight) {
    Home home;
    WallEntity& wall = WallAlongX(home);
    // Heights need not match a type exactly. The change from Exterior to Default lies somewhere
    // between 1 and 1.2.
    const std::vector<std::pair<float, WallType>> types = {
        {3.2f, WallType::Default}, {3.25f, WallType::Default}, {3.15f, WallType::Default},
        {2, WallType::Default},    {1.2f, WallType::Default},  {0.95f, WallType::Exterior},
        {1, WallType::Exterior},
    };
    for (const auto& [height, type] : types) {
        wall.height = height;
        EXPECT_EQ(WallTypeController::GetWallType(wall), type) << height;
    }
}

// --- Openings ---

TEST(Wall, OpensForAWindowAsFarAsItReaches) {
    Home home;
    WallEntity& wall = WallAlongX(home);
    // Each face is compared with its own surface, since the two differ in length.
    const float whole = SurfaceOf(*wall.m_frontRenderer->GetMesh()),
                behind = SurfaceOf(*wall.m_backRenderer->GetMesh());
    auto& window = Hang(Product("ventana", 1200, 1000, 100), wall, {2, 0.9f, 0});
    EXPECT_TRUE(window.isInFrontFaceOfWall);
    EXPECT_NEAR(whole - SurfaceOf(*wall.m_frontRenderer->GetMesh()), 1.2f, 1e-3f);
    EXPECT_NEAR(behind - SurfaceOf(*wall.m_backRenderer->GetMesh()), 1.2f, 1e-3f);
    // The window spans 1.4 to 2.6 along the wall and 0.9 to 1.9 in height. These points lie 5 cm
    // inside two opposite corners of it, the next four 5 cm outside each of its sides.
    for (const auto& [along, height] : std::vector<std::pair<float, float>>{{1.45f, 0.95f}, {2.55f, 1.85f}}) {
        EXPECT_TRUE(IsOpen(wall, along, height));
    }
    for (const auto& [along, height] :
         std::vector<std::pair<float, float>>{{1.35f, 1}, {2.65f, 1}, {2, 0.85f}, {2, 1.95f}}) {
        EXPECT_FALSE(IsOpen(wall, along, height));
    }

    // Higher up the top of the wall ends it. There is still one opening.
    window.Pose().SetPosition({2, 2.5f, 0});
    wall.GetWallAssets().AddObjectToWall(window);
    // From 2.5 only 0.7 m are left up to the top at 3.2, so 0.84 m² are missing. Had the first
    // opening stayed, it would be 2.04, as the two do not overlap.
    EXPECT_NEAR(whole - SurfaceOf(*wall.m_frontRenderer->GetMesh()), 1.2f * 0.7f, 1e-3f);

    window.DestroyMe();
    EXPECT_NEAR(SurfaceOf(*wall.m_frontRenderer->GetMesh()), whole, 1e-3f);
}

TEST(Wall, KeepsOnlyOpeningsOfScalableSizeAndItsKind) {
    Home home;
    WallEntity& wall = WallAlongX(home);
    const float whole = SurfaceOf(*wall.m_frontRenderer->GetMesh());
    auto door = Product("Puerta escalable", 800, 2000, 100);
    door->info.newDimensions = {.height = 2100, .length = 900, .width = 100};
    auto& entity = Hang(door, wall, {1, 0, 0});
    // The new dimensions count, not the 0.8 by 2 m that the product started with: 1.89 m² instead
    // of 1.6.
    EXPECT_NEAR(whole - SurfaceOf(*wall.m_frontRenderer->GetMesh()), 0.9f * 2.1f, 1e-3f);
    wall.GetWallAssets().RemoveObjectFromWall(entity, true);
    EXPECT_NEAR(SurfaceOf(*wall.m_frontRenderer->GetMesh()), whole, 1e-3f);

    // This hangs in front of the face and is not set into the wall, so the surface stays whole.
    Hang(Product("cortinas", 1000, 1000, 100), wall, {3, 0, -0.1f});
    EXPECT_NEAR(SurfaceOf(*wall.m_frontRenderer->GetMesh()), whole, 1e-3f);
}

TEST(Wall, LowersOrDropsObjectsThatBecomeTooHigh) {
    Home home;
    WallEntity& wall = WallAlongX(home);
    // Held as Ref, which turns empty when the object is destroyed; a plain reference could not be
    // asked afterwards.
    const engine::Ref cabinet = Hang(Product("pared", 500, 1200, 300), wall, {1, 0, -0.05f});
    const engine::Ref picture = Hang(Product("cuadros", 500, 500, 30), wall, {3, 0.8f, -0.05f});
    WallTypeController::SetWallType(WallType::Exterior, wall);
    EXPECT_FLOAT_EQ(wall.height, 1);
    // At 1.2 m it is taller than the whole wall, so there is no place to move it down to.
    EXPECT_FALSE(cabinet);
    // The picture reached up to 1.3. Its top now ends 5 cm below that of the wall: 1 - 0.05 - 0.5
    // = 0.45.
    EXPECT_NEAR(picture->Pose().Position().y, 0.45f, SMALL);
    EXPECT_EQ(wall.GetWallAssets().GetAllAttachedWallObjects().size(), 1u);
}

// --- Distances beside a segment ---

TEST(MathUtils, MeasuresOnlyOutsideASegment) {
    const Vector3 start{0, 0, 0}, end{4, 0, 0};
    // Past an end, the first number is the distance to the farther end and the second that to the
    // nearer: from x = -1 these are 5 and 1. Beside the segment the first is 0. The second is 0 as
    // well at (2, 0, 3), where both ends are 3.606 away, less than the length of 4, but at (2, 0,
    // 5) it is √29 = 5.385.
    const std::vector<std::tuple<Vector3, float, float>> cases = {
        {{2, 0, 1}, 0, 0}, {{4.005f, 0, 0}, 4.005f, 0.005f}, {{-1, 0, 0}, 5, 1},
        {{2, 0, 3}, 0, 0}, {{2, 0, 5}, 0, 5.385f},
    };
    for (const auto& [point, toSegment, toExtremes] : cases) {
        EXPECT_NEAR(MathUtils::DistanceToSegment(point, start, end), toSegment, 1e-3f);
        EXPECT_NEAR(MathUtils::DistanceToExtremes(point, start, end), toExtremes, 1e-3f);
    }
    // A segment without length has no direction to measure along. The result has to be 0, although
    // the point is 7 m away, and not the outcome of a division by zero.
    EXPECT_EQ(MathUtils::DistanceToSegment({7, 0, 0}, start, start), 0);
}

}  // namespace
}  // namespace app::test
