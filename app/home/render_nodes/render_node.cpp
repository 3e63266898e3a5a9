/*
 * Builds the nodes of the render scene from engine objects and makes the instances that stand in
 * for repeated ones. A mesh node copies its object's name and pose, flattens the mesh into number
 * arrays and takes its material from the renderer. Nodes hold those arrays by shared pointer, so
 * copies are cheap, but a change made in place shows in each node that shares the array.
 */
#include "app/home/render_nodes/render_node.h"

#include "app/core/utils.h"
#include "app/home/render_nodes/render_object_node.h"
#include "app/home/render_nodes/render_view.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/io/record_description.h"

namespace app {

using engine::Vector3;

static std::shared_ptr<ValuesArray> Flat(const std::vector<Vector3>& vectors) {
    return std::make_shared<ValuesArray>(ValuesArray{Utils::Vector3ArrayToFloatArray(vectors)});
}

static bool IsSame(const std::shared_ptr<ValuesArray>& a, const std::shared_ptr<ValuesArray>& b) {
    // The same array, or none on both sides, is settled without looking at the numbers. One
    // missing array makes the two differ.
    return a == b || (a && b && a->valuesArray == b->valuesArray);
}

// --- Every node ---

void RenderNodeBase::CopyTransformToNode(const engine::SceneObject& object) {
    transform = {object.pose.LocalPosition(), object.pose.LocalEulerAngles(), object.pose.LocalScale()};
}

void RenderNodeBase::SetEmitterNodeVisibility() {
    rayVisibilityCamera = rayVisibilityGlossy = rayVisibilityTransmission = rayVisibilityVolumeScatter =
        rayVisibilityShadow = false;
    rayVisibilityDiffuse = true;
}

std::shared_ptr<RenderNodeBase> RenderNodeBase::CopyNode(const RenderNodeBase& originalNode) const {
    return std::make_shared<RenderNodeInstance>(*this, originalNode);
}

// --- Groups ---

RenderGroupNode::RenderGroupNode(const char* name) : RenderNodeBase("Group") {
    this->name = name;
    transform.ResetAll();
}

RenderGroupNode::RenderGroupNode(const engine::SceneObject& gameObjectToClone, const char* type)
    : RenderNodeBase(type) {
    name = gameObjectToClone.name;
    CopyTransformToNode(gameObjectToClone);
}

// --- Meshes ---

RenderGeometryNode::RenderGeometryNode(std::string id, const engine::SceneObject& gameObjectToClone)
    : RenderNodeBase("Mesh"), objectId(std::move(id)) {
    name = gameObjectToClone.name;
    CopyTransformToNode(gameObjectToClone);
    // The shape is searched for with GetBelow, the material only on the object itself, so a node
    // can have geometry and still a null material.
    const auto* shape = gameObjectToClone.GetBelow<engine::MeshRenderer>();
    if (shape && shape->GetMesh()) SetGeometryFromMesh(*shape->GetMesh());
    const auto* renderer = gameObjectToClone.Get<engine::MeshRenderer>();
    if (renderer && renderer->SharedMaterial()) material = RenderMaterial::Of(*renderer->SharedMaterial());
}

void RenderGeometryNode::SetGeometryFromMesh(const engine::Mesh& mesh) {
    // The parts are joined into one list: {0, 1, 2} and {2, 1, 3} become 0, 1, 2, 2, 1, 3. Floats
    // hold whole numbers exactly up to 16,777,216, which bounds the indices.
    const auto indices = std::make_shared<ValuesArray>();
    for (int part = 0; part < mesh.PartCount(); ++part) {
        for (const uint32_t index : mesh.Triangles(part))
            indices->valuesArray.push_back(static_cast<float>(index));
    }
    const auto uvs = std::make_shared<ValuesArray>(ValuesArray{Utils::Vector2ArrayToFloatArray(mesh.Uv())});
    geometry = {Flat(mesh.Vertices()), Flat(mesh.Normals()), uvs, indices};
}

// Copies the node but shares positions, uvs, indices and material with it. Only the normals are
// duplicated, so that InvertGeometryNormals on the clone leaves the original as it was.
std::shared_ptr<RenderGeometryNode> RenderGeometryNode::CloneGeometryNode() const {
    auto clone = std::make_shared<RenderGeometryNode>(*this);
    clone->objectId += "_Clone";
    clone->name += "_Clone";
    if (geometry.normals) clone->geometry.normals = std::make_shared<ValuesArray>(*geometry.normals);
    return clone;
}

void RenderGeometryNode::InvertGeometryNormals(float factor) {
    if (!geometry.normals) return;
    // Works in place, on whatever node shares this array. A factor of -1 turns the normals round;
    // other sizes also change their length.
    for (float& component : geometry.normals->valuesArray) component *= factor;
}

void RenderGeometryNode::SetMaterialData(std::shared_ptr<RenderLight> light) {
    // A new record replaces the pointer; the old material, which clones may share, is not touched.
    // Its materialId stays absent.
    auto shining = std::make_shared<RenderEmissiveMaterial>();
    shining->lightSettings = std::move(light);
    material = std::move(shining);
}

// The id alone doesn't tell: boxes of any size have the same one.
bool RenderGeometryNode::Equals(const RenderNodeBase& other) const {
    // Materials are not compared: two meshes of one shape count as the same even in different
    // paint, and CopyNode hands the instance this node's own material.
    const auto* mesh = dynamic_cast<const RenderGeometryNode*>(&other);
    return mesh && IsSame(geometry.positions, mesh->geometry.positions) &&
           IsSame(geometry.normals, mesh->geometry.normals) && IsSame(geometry.uvs, mesh->geometry.uvs) &&
           IsSame(geometry.triangleIndices, mesh->geometry.triangleIndices);
}

std::shared_ptr<RenderNodeBase> RenderGeometryNode::CopyNode(const RenderNodeBase& originalNode) const {
    return std::make_shared<RenderNodeInstanceWithMaterial>(material, *this, originalNode);
}

}  // namespace app
