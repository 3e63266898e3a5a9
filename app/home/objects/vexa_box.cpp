/*
 * Makes the mesh and collider of a box from its eight corners and describes it for rendering.
 * MakeMesh also keeps the dimensions, which the getters answer from, and MakeRenderNode needs a
 * mesh that lies directly below its container, as MakeMesh puts it.
 */
#include "app/home/objects/vexa_box.h"

#include "app/home/render_nodes/render_node.h"
#include "app/home/rooms/cube_mesh.h"
#include "engine/object/scene.h"

namespace app {

using engine::Vector3;

static constexpr const char* RENDER_MATERIAL = "CM_WALL_DEFAULT";

engine::SceneObject& VexaBox::MakeMesh(engine::SceneObject& container, Vector3 dimensions, bool isBehind) {
    size = dimensions;
    const float x = size.x / 2, z = size.z / 2;
    // The corners run through x first, then y, then z. The height starts at 0, so the box stands
    // on its origin.
    const CubeMesh::Box corners = {Vector3{-x, 0, -z}, {x, 0, -z}, {-x, size.y, -z}, {x, size.y, -z},
                                   Vector3{-x, 0, z},  {x, 0, z},  {-x, size.y, z},  {x, size.y, z}};
    engine::SceneObject& box = engine::Scene::Create("ScalableCube", &container);
    box.SetLayer(container.Layer());
    // Behind means that the front face lies in the container's plane: 0.4 m deep, the box moves by
    // -0.2 and reaches from -0.4 to 0.
    box.pose.SetLocalPose({0, 0, isBehind ? -z : 0}, {}, Vector3::One());
    box.Add<engine::MeshRenderer>(CubeMesh::Generate8VertexPolygon(corners),
                                  engine::Shared<engine::Material>::Make());
    box.Add<engine::MeshCollider>(CubeMesh::CreateFrontCubeCollider(corners));
    return box;
}

std::shared_ptr<RenderGroupNode> VexaBox::MakeRenderNode(const engine::MeshRenderer& mesh) const {
    const engine::SceneObject& container = *mesh.Owner().Parent();
    auto group = std::make_shared<RenderGroupNode>(container);
    auto box = std::make_shared<RenderGeometryNode>(container.name + mesh.Owner().name, mesh.Owner());
    box->material = RenderMaterial::WithId(RENDER_MATERIAL);
    group->AddNode(std::move(box));
    return group;
}

}  // namespace app
