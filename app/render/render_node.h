// The scene as the render service gets it: groups with a place, and meshes with a material.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/vector.h"

namespace engine {
class Mesh;
class SceneObject;
}  // namespace engine

namespace app {

// Within the node around it; angles in degrees.
struct RenderTransform {
    engine::Vector3 position, rotationAngles, scale;
};

struct RenderNodeBase {
    std::string name;
    RenderTransform transform;
    // Which rays of light see it.
    bool rayVisibilityCamera = true, rayVisibilityDiffuse = true, rayVisibilityGlossy = true,
         rayVisibilityTransmission = true, rayVisibilityVolumeScatter = true, rayVisibilityShadow = true;

    virtual ~RenderNodeBase() = default;

    void CopyTransformToNode(const engine::SceneObject& object);
    void SetPosition(engine::Vector3 newPosition) { transform.position = newPosition; }
    void SetEmitterNodeVisibility();  // lights up the room without being seen
};

struct RenderGroupNode : RenderNodeBase {
    std::vector<std::shared_ptr<RenderNodeBase>> children;

    explicit RenderGroupNode(const engine::SceneObject& gameObjectToClone);
    void AddNode(std::shared_ptr<RenderNodeBase> node) { children.push_back(std::move(node)); }
};

// --- Materials ---

struct Luminance {
    std::string luminanceType = "lumen";  // or "luminance", "lux"
    float value = 0;
};

struct RenderLight {
    std::string status = "on";  // or "off"
    std::string color;          // "warm", "neutral", "cold" or "rgb"

    virtual ~RenderLight() = default;
};

struct RenderMaterialLuminanceSettings : RenderLight {
    engine::Color colorRGB;
    Luminance emitterValues;
};

struct RenderMaterial {
    std::string materialId;  // in the catalogue

    virtual ~RenderMaterial() = default;
};

struct RenderEmissiveMaterial : RenderMaterial {
    std::shared_ptr<RenderLight> lightSettings;
};

// --- Meshes ---

struct ValuesArray {
    std::vector<float> valuesArray;
};

// Copies of a node share what is alike.
struct RenderGeometry {
    std::shared_ptr<ValuesArray> positions, normals, uvs, triangleIndices;
};

struct RenderGeometryNode : RenderNodeBase {
    std::string objectId;
    std::shared_ptr<RenderMaterial> material;  // null without a renderer
    RenderGeometry geometry;

    RenderGeometryNode(std::string objectId, const engine::SceneObject& gameObjectToClone);
    std::shared_ptr<RenderGeometryNode> CloneGeometryNode() const;
    void InvertGeometryNormals(float factor);
    void SetMaterialData(std::shared_ptr<RenderLight> light);  // it shines

private:
    void SetGeometryFromMesh(const engine::Mesh& mesh);
};

}  // namespace app
