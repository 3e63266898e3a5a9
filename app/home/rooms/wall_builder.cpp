/*
 * Turns a wall's two corners, width and height into its faces, frame and colliders. Create3DWall
 * does all of it and then lets the walls at the old and the new corners adapt. Those only go
 * through Fit, which shapes the faces again if their ends have changed. The remembered ends and
 * corners belong to the present shape, so they have to change together with it. Neighbours are
 * looked up in WallMap, where Place enters this wall.
 */
#include "app/home/rooms/wall_builder.h"

#include <unordered_set>
#include <utility>

#include "app/home/rooms/cube_mesh.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/mesh_collider.h"

namespace app {

using engine::Vector3;

static constexpr float COLLIDER_END_GAP = 0.001f;
static constexpr float COLLIDER_THICKNESS = 0.09f;
static constexpr float COLLIDER_LOWER = 0.1f;  // than the wall
static constexpr float FREE_END = 2.5f;        // of the colliders, in wall widths: corners are picked there

static Vector3 OnFloor(const VertexEntity& vertex) {
    const Vector3 position = vertex.GetPosition();
    return {position.x, 0, position.z};
}

std::optional<WallBuilder::Ends> WallBuilder::FindEnds() const {
    if (!_wallEntity.IsWallCompleted()) return std::nullopt;
    return Ends{{_wallEntity, *_wallEntity.m_startVertex}, {_wallEntity, *_wallEntity.m_endVertex}};
}

void WallBuilder::Create3DWall() {
    const WallEntity& wall = _wallEntity;
    if (!wall.IsWallCompleted()) return;
    // Kept for Shape, which reads the ends from here, and for Fit, which then finds this wall up
    // to date when its own corners are gone through below.
    ends = FindEnds();
    Shape();
    ShapeColliders();
    FitWallsAtCorners();  // where it was
    const std::array now{wall.m_startVertex->GetPosition(), wall.m_endVertex->GetPosition()};
    // The new corners are stored in either case. If the wall has only changed its height, say, the
    // walls there have just been fitted and a second round would find nothing to do.
    if (now == std::exchange(corners, now)) return;
    FitWallsAtCorners();
}

void WallBuilder::FitWallsAtCorners() {
    for (const Vector3 corner : corners) {
        for (WallEntity* wall : WallMap::Instance().EndingAt(corner)) wall->GetWallBuilder().Fit();
    }
}

void WallBuilder::FitWallsAtCornersOf(const std::vector<engine::Ref<WallEntity>>& walls) {
    std::unordered_set<const WallEntity*> fitted;
    for (const auto& wall : walls) {
        if (!wall) continue;
        for (const Vector3 corner : wall->GetWallBuilder().corners) {
            for (WallEntity* other : WallMap::Instance().EndingAt(corner)) {
                if (fitted.insert(other).second) other->GetWallBuilder().Fit();
            }
        }
    }
}

// Skips a wall that has no shape yet or whose joints are unchanged. The colliders stay as they
// are: they follow from the wall's own corners, width and height, not from its neighbours.
void WallBuilder::Fit() {
    const auto now = FindEnds();
    if (!ends || now == std::exchange(ends, now)) return;
    Shape();
}

void WallBuilder::Shape() {
    WallEntity& wall = _wallEntity;
    const auto& [start, end] = *ends;
    // A quarter turn of the way, half a wall long. For a wall along +x it points to +z, so the
    // front face is the one at -z.
    const Vector3 way = wall.GetWallDirection(), toBack = Vector3{-way.z, 0, way.x} * wall.halfWidth;
    const Vector3 up = Vector3::Up() * wall.height;
    const auto openings = wall.GetWallAssets().GetOpenings();
    // The way to the start runs backwards, so left and right change sides there.
    wall.m_frontRenderer->SetMesh(CubeMesh::CreateWallMesh(
        {start.left, end.right, end.right + up, start.left + up}, openings, -toBack, way));
    wall.m_backRenderer->SetMesh(CubeMesh::CreateWallMesh(
        {end.left, start.right, start.right + up, end.left + up}, openings, toBack, way));
    wall.m_frameRenderer->SetMesh(
        CubeMesh::CreateFrameFaces({start.left, start.middle, start.right, end.right, end.middle, end.left},
                                   wall.height, start.isOpen, end.isOpen));

    const Vector3 middle = (OnFloor(*wall.m_startVertex) + OnFloor(*wall.m_endVertex)) / 2;
    wall.facesCenterPoints = {middle - toBack + up, middle + toBack + up};
}

void WallBuilder::ShapeColliders() const {
    WallEntity& wall = _wallEntity;
    const Vector3 start = OnFloor(*wall.m_startVertex), end = OnFloor(*wall.m_endVertex);
    const Vector3 way = wall.GetWallDirection(), toBack = Vector3{-way.z, 0, way.x} * wall.halfWidth;
    const Vector3 up = Vector3::Up() * wall.height;
    // With a width of 0.1 the colliders reach 0.049 past each corner, a millimetre less than half
    // the width.
    const Vector3 beyond = way * (wall.halfWidth - COLLIDER_END_GAP);
    const Vector3 from = start - beyond, to = end + beyond;
    wall.m_frontMeshCollider->SetMesh(CubeMesh::CreateFrontSquareCollider(
        {from - toBack, to - toBack, from - toBack + up, to - toBack + up}));
    wall.m_backMeshCollider->SetMesh(CubeMesh::CreateBackSquareCollider(
        {from + toBack, to + toBack, from + toBack + up, to + toBack + up}));

    // With a width of 0.1 each end leaves 0.25 free, so a wall of 4 m gets a core of 3.5 m. The
    // core is centred at half the height, so what it is lower by is split between top and bottom.
    const float length = Vector3::Distance(start, end) - 2 * FREE_END * wall.width;
    wall.m_wallColliderObject->pose.SetLocalPose((start + end) / 2 + up / 2, wall.GetWallRotation(),
                                                 {COLLIDER_THICKNESS, wall.height - COLLIDER_LOWER, length});

    // On top of the wall, where it is picked in the plan.
    const Vector3 free = way * (FREE_END * wall.width);
    auto top = CubeMesh::CreateFrontSquareCollider({from + free - toBack + up, to - free - toBack + up,
                                                    from + free + toBack + up, to - free + toBack + up});
    // Has to be read before the mesh is moved into the collider.
    wall.originalBounds = top->LocalBounds();
    wall.m_frameMeshCollider->SetMesh(std::move(top));
}

void WallBuilder::Place() {
    WallMap::Instance().Place(_wallEntity, place);
}

}  // namespace app
