// Products in the scene to be rendered, and whatever is there more than once.
#pragma once

#include "app/home/render_nodes/render_node.h"

namespace app {

struct RenderObjectNode : RenderNodeBase {
    engine::OptionalText objectId;  // in the catalogue

    explicit RenderObjectNode(engine::OptionalText objectId)
        : RenderNodeBase("Object"), objectId(std::move(objectId)) {}
    std::string GetObjectId() const override { return objectId; }

    ZELMORA_DERIVED_RECORD(RenderObjectNode, RenderNodeBase, objectId)
};

struct RenderNodeInstance : RenderNodeBase {
    int32_t originalNodeId;

    // In place of a node that shows the same as the original.
    RenderNodeInstance(const RenderNodeBase& replaced, const RenderNodeBase& original)
        : RenderNodeBase(replaced), originalNodeId(original.nodeId) {
        type = "Instance";
    }

    ZELMORA_DERIVED_RECORD(RenderNodeInstance, RenderNodeBase, originalNodeId)
};

struct RenderNodeInstanceWithMaterial : RenderNodeInstance {
    std::shared_ptr<RenderMaterial> material;

    RenderNodeInstanceWithMaterial(std::shared_ptr<RenderMaterial> material, const RenderNodeBase& replaced,
                                   const RenderNodeBase& original)
        : RenderNodeInstance(replaced, original), material(std::move(material)) {}

    ZELMORA_DERIVED_RECORD(RenderNodeInstanceWithMaterial, RenderNodeInstance, material)
};

// With a lamp. Each keeps its own light, also where the model is repeated.
struct RenderLightObjectNode : RenderNodeBase {
    engine::OptionalText objectId;
    std::shared_ptr<RenderEmissiveMaterial> material = std::make_shared<RenderEmissiveMaterial>();

    RenderLightObjectNode(engine::OptionalText objectId, std::shared_ptr<RenderLight> lightSettings)
        : RenderNodeBase("Object"), objectId(std::move(objectId)) {
        material->lightSettings = std::move(lightSettings);
    }
    std::string GetObjectId() const override { return objectId; }
    std::shared_ptr<RenderNodeBase> CopyNode(const RenderNodeBase& originalNode) const override {
        return std::make_shared<RenderNodeInstanceWithMaterial>(material, *this, originalNode);
    }

    ZELMORA_DERIVED_RECORD(RenderLightObjectNode, RenderNodeBase, objectId, material)
};

}  // namespace app
