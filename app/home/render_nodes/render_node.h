// The scene as the render service gets it: groups with a place, meshes, and products that it knows by their
// catalogue id. What is there several times is described once; the others are instances of it.
#pragma once

#include "app/home/render_nodes/render_material.h"

namespace engine {
class Mesh;
class SceneObject;
}  // namespace engine

namespace app {

// Within the node around it; angles in degrees.
struct RenderTransform {
    engine::Vector3 position, rotationAngles, scale;

    void ResetAll() { *this = {{}, {}, engine::Vector3::One()}; }

    ZELMORA_RECORD(RenderTransform, position, rotationAngles, scale)
};

struct RenderNodeBase {
    engine::OptionalText name = "";
    int32_t nodeId = 0;         // a tree counts its nodes, each before those below it
    engine::OptionalText type;  // "Group", "Camera", "Mesh", "Object" or "Instance"
    RenderTransform transform;
    // Which rays of light see it.
    bool rayVisibilityCamera = true, rayVisibilityDiffuse = true, rayVisibilityGlossy = true,
         rayVisibilityTransmission = true, rayVisibilityVolumeScatter = true, rayVisibilityShadow = true;

    explicit RenderNodeBase(const char* type) : type(type) {}
    virtual ~RenderNodeBase() = default;

    void CopyTransformToNode(const engine::SceneObject& object);
    void SetPosition(engine::Vector3 newPosition) { transform.position = newPosition; }
    void SetEmitterNodeVisibility();  // lights up the room without being seen

    // By what a node is found again; empty for what is never repeated.
    virtual std::string GetObjectId() const { return {}; }
    // Whether it shows the same as another node with its object id.
    virtual bool Equals(const RenderNodeBase& other) const { return type == other.type; }
    // The instance that repeats the original in this node's place.
    virtual std::shared_ptr<RenderNodeBase> CopyNode(const RenderNodeBase& originalNode) const;

    ZELMORA_RECORD(RenderNodeBase, name, nodeId, type, transform, rayVisibilityCamera, rayVisibilityDiffuse,
                   rayVisibilityGlossy, rayVisibilityTransmission, rayVisibilityVolumeScatter,
                   rayVisibilityShadow)
};

struct RenderGroupNode : RenderNodeBase {
    std::vector<std::shared_ptr<RenderNodeBase>> children;

    explicit RenderGroupNode(const char* name);
    explicit RenderGroupNode(const engine::SceneObject& gameObjectToClone, const char* type = "Group");
    void AddNode(std::shared_ptr<RenderNodeBase> node) { children.push_back(std::move(node)); }
    int32_t Count() const { return static_cast<int32_t>(children.size()); }

    ZELMORA_DESCRIBE(RenderGroupNode, "RenderGroupNode") {
        fields.Extends<RenderNodeBase>();
        ZELMORA_FIELDS(children)
        fields.AddProperty("Count", &RenderGroupNode::Count);
    }
};

// --- Meshes ---

struct ValuesArray {
    std::vector<float> valuesArray;

    ZELMORA_RECORD(ValuesArray, valuesArray)
};

// Copies of a node share what is alike.
struct RenderGeometry {
    std::shared_ptr<ValuesArray> positions, normals, uvs, triangleIndices;

    ZELMORA_RECORD(RenderGeometry, positions, normals, uvs, triangleIndices)
};

struct RenderGeometryNode : RenderNodeBase {
    std::string objectId;                      // only among ourselves
    std::shared_ptr<RenderMaterial> material;  // null without a renderer
    RenderGeometry geometry;

    RenderGeometryNode(std::string objectId, const engine::SceneObject& gameObjectToClone);
    std::shared_ptr<RenderGeometryNode> CloneGeometryNode() const;
    void InvertGeometryNormals(float factor);
    void SetMaterialData(std::shared_ptr<RenderLight> light);  // it shines

    std::string GetObjectId() const override { return objectId; }
    bool Equals(const RenderNodeBase& other) const override;
    std::shared_ptr<RenderNodeBase> CopyNode(const RenderNodeBase& originalNode) const override;

    ZELMORA_DERIVED_RECORD(RenderGeometryNode, RenderNodeBase, material, geometry)

private:
    void SetGeometryFromMesh(const engine::Mesh& mesh);
};

}  // namespace app
