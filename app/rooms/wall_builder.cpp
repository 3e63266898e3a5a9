/*
 * Rebuilds a wall's visible faces, its frame and its colliders from its vertices, width and
 * height. Create3DWall computes the corners of both faces once, cuts the same openings into each,
 * and hands the corners on to ShapeColliders. Nothing here notices a later change to the wall, so
 * it has to be called again after one.
 */
#include "app/rooms/wall_builder.h"

#include "app/rooms/cube_mesh.h"
#include "app/rooms/wall_assets.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/mesh_collider.h"

namespace app {

using engine::Vector3;

static constexpr float END_GAP = 0.001f;  // faces at a corner would flicker where they meet
static constexpr float COLLIDER_THICKNESS = 0.09f;
static constexpr float COLLIDER_LOWER = 0.1f;  // than the wall
static constexpr float FREE_END = 2.5f;        // of the colliders, in wall widths: corners are picked there
static constexpr float FINGER_REACH = 0.25f;   // beside the wall, in metres

// Corners of a face: bottom start, bottom end, top end, top start.
static void ShapeColliders(WallEntity& wall, const CubeMesh::Quad& front, const CubeMesh::Quad& back,
                           Vector3 start, Vector3 end) {
    // The quads go around the face, while the colliders take the bottom pair and then the top
    // pair, both from start to end; hence the last two are swapped.
    wall.m_frontMeshCollider->SetMesh(
        CubeMesh::CreateFrontSquareCollider({front[0], front[1], front[3], front[2]}));
    wall.m_backMeshCollider->SetMesh(
        CubeMesh::CreateBackSquareCollider({back[0], back[1], back[3], back[2]}));

    const Vector3 way = (end - start).Normalized();
    // A wall 4 m long and 0.1 m wide gets a collider of 3.5 m, with 0.25 m left free at either
    // end.
    const float length = Vector3::Distance(start, end) - 2 * FREE_END * wall.width;
    wall.m_wallColliderObject->pose.SetLocalPose((start + end) / 2 + Vector3::Up() * (wall.height / 2),
                                                 wall.GetWallRotation(),
                                                 {COLLIDER_THICKNESS, wall.height - COLLIDER_LOWER, length});

    // On top of the wall, where it is picked in the plan.
    const Vector3 free = way * (FREE_END * wall.width);
    // Points from the front to the back, so it is subtracted on the front edge and added on the
    // back one. A wall 0.1 m wide can be picked over a breadth of 0.6 m.
    const Vector3 reach = Vector3{-way.z, 0, way.x} * FINGER_REACH;
    auto top = CubeMesh::CreateFrontSquareCollider(
        {front[3] + free - reach, front[2] - free - reach, back[3] + free + reach, back[2] - free + reach});
    // The bounds are read first, because the mesh is moved away in the next step.
    wall.originalBounds = top->LocalBounds();
    wall.m_frameMeshCollider->SetMesh(std::move(top));
}

void WallBuilder::Create3DWall() {
    WallEntity& wall = _wallEntity;
    // Height is dropped so that walls stand at zero, whatever their vertices say. A missing vertex
    // counts as the origin.
    const auto onFloor = [](const engine::Ref<VertexEntity>& vertex) {
        const Vector3 position = vertex ? vertex->GetPosition() : Vector3{};
        return Vector3{position.x, 0, position.z};
    };
    const Vector3 start = onFloor(wall.m_startVertex);
    // A wall still without its end is treated as having no length.
    const Vector3 end = wall.IsWallCompleted() ? onFloor(wall.m_endVertex) : start;
    const Vector3 way = (end - start).Normalized();
    const Vector3 toBack = Vector3{-way.z, 0, way.x} * wall.halfWidth;
    const Vector3 up = Vector3::Up() * wall.height;
    // Faces run past the vertices by almost half a width, which fills the corner with the next
    // wall: 4 m between vertices become 4.098 m at a width of 0.1 m.
    const Vector3 beyond = way * (wall.halfWidth - END_GAP);
    const Vector3 from = start - beyond, to = end + beyond;
    const CubeMesh::Quad front = {from - toBack, to - toBack, to - toBack + up, from - toBack + up};
    const CubeMesh::Quad back = {from + toBack, to + toBack, to + toBack + up, from + toBack + up};

    const auto openings = wall.GetWallAssets().GetOpenings();
    wall.m_frontRenderer->SetMesh(CubeMesh::CreateWallMesh(front, openings, -toBack, way));
    // Begins at the wall's end, so that seen from behind the corners go around as the front's do
    // from ahead.
    wall.m_backRenderer->SetMesh(
        CubeMesh::CreateWallMesh({back[1], back[0], back[3], back[2]}, openings, toBack, way));
    wall.m_frameRenderer->SetMesh(CubeMesh::CreateFrameFaces(
        {front[0], front[1], front[3], front[2], back[1], back[0], back[2], back[3]}));

    const Vector3 middle = (start + end) / 2;
    // These points lie on the top edges of the faces, at full height.
    wall.facesCenterPoints = {middle - toBack + up, middle + toBack + up};
    ShapeColliders(wall, front, back, start, end);
    // Unfinished walls stay out of the map.
    if (wall.IsWallCompleted()) WallMap::Instance().Place(wall, place);
}

}  // namespace app
