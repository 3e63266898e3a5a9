// Turns the catalogue's records into what the scene and the interface show: models, materials, skies,
// pictures.
#pragma once

#include <functional>
#include <vector>

#include "app/catalogue/assets/entity_size.h"
#include "app/catalogue/assets/texture_platform.h"
#include "app/catalogue/assets/thumbnail.h"
#include "app/catalogue/catalogue_fwd.h"
#include "app/core/latest_request.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace engine {
class MeshRenderer;
}  // namespace engine

namespace app {

// Everything is looked for in memory, then on the disk, then on the server. Callbacks run before the call
// returns, in a later frame, or never when there is no such thing; whoever asks may be gone by then.
class AssetResourceHandler {
public:
    using MaterialJsonReady = std::function<void(const std::shared_ptr<MaterialJson>& materialJson)>;
    using OnMaterialReady = std::function<void(const engine::Shared<engine::Material>& material)>;
    using ModelReady = std::function<void(const engine::Shared<engine::Mesh>& mesh)>;
    using TextureReady = std::function<void(const engine::Shared<engine::Texture>& texture)>;
    using FramesReady = Awaited<const std::vector<engine::Shared<engine::Sprite>>&>;

    // --- Products ---
    static std::shared_ptr<ObjectJson> GetObjectJson(
        const std::string& objectId);  // furniture or a construction element
    // Finds the records of the product's materials for its `low.materialJson` and tells of each that is
    // there.
    static void UpdateMaterialInfo(const std::shared_ptr<ObjectJson>& object,
                                   std::function<void(size_t index)> onMaterialJsonDownloaded);
    // All products of a model share its shape.
    static void GetModelObject(const std::string& modelId, ModelReady onModelReady);

    // --- Materials ---
    // Answers null when there is no such record.
    static void GetMaterialJSon(const std::string& materialId, MaterialJsonReady onMaterialInfoReady);
    // Each caller may change the material that it gets. A size of Null means the record's own.
    static void GetMaterial(OnMaterialReady onMaterialReady,
                            const std::shared_ptr<MaterialJson>& materialJson,
                            EntitySize objectSize = EntitySize::Null);
    static void GetMaterialById(const std::string& materialId, OnMaterialReady onMaterialReady);
    static void SetMaterial(engine::MeshRenderer& meshRenderer, const std::string& materialId);

    // --- Pictures ---
    // Of a sky; null when it can't be had.
    static void DownloadTextureById(const TexturePlatform& texturePlatform, const std::string& materialId,
                                    TextureReady onDownloadedTexture);
    static void GetThumbnail(const ObjectJson& objectJson, ThumbnailReady onThumbnailReady);
    // The product seen from all around; no frames when they can't be had.
    static void GetTurntable(const ObjectJson& objectJson, FramesReady onTurntableReady);
};

}  // namespace app
