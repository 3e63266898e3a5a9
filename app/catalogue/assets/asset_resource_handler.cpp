/*
 * Finds assets in the nearest place that has them and, on the way back from the server, stores
 * them in the nearer ones, so that the next request ends sooner. The functions keep no state of
 * their own but share the pools, the data provider with its disk cache, and the current server.
 * Since an answer may come inside the call or long after it, the callbacks carry copies of what
 * they need. Models that fail for the moment go to MissingAssets, which gets a function that
 * repeats the whole search.
 */
#include "app/catalogue/assets/asset_resource_handler.h"

#include <algorithm>

#include "app/catalogue/assets/compression_helper.h"
#include "app/catalogue/assets/material_buffering.h"
#include "app/catalogue/assets/material_builder.h"
#include "app/catalogue/assets/memory_usage.h"
#include "app/catalogue/assets/mesh_buffering.h"
#include "app/catalogue/assets/missing_assets.h"
#include "app/catalogue/assets/texture_compression_loader.h"
#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/data_provider.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/time/log.h"

namespace app {

using engine::Shared;
using engine::Sprite;

static constexpr float TURNTABLE_PIXELS_PER_UNIT = 20;

// --- Products ---

std::shared_ptr<ObjectJson> AssetResourceHandler::GetObjectJson(const std::string& objectId) {
    const DataProvider& catalogue = DataProvider::Instance();
    const auto furniture = catalogue.FindObjectJson(objectId);
    return furniture ? furniture : catalogue.FindConstructiveObjectJson(objectId);
}

void AssetResourceHandler::UpdateMaterialInfo(const std::shared_ptr<ObjectJson>& object,
                                              std::function<void(size_t index)> onMaterialJsonDownloaded) {
    // Products of one record share the list, so what is known stays.
    object->low.materialJson.resize(object->low.materials_ids.size());
    // The list has its full length before the first request, since a known record answers inside
    // the call and is written at once. Each callback keeps its own index, so answers may come in
    // any order: if the second arrives first, it still lands at 1. A missing record leaves its
    // place as it was and isn't reported.
    for (size_t i = 0; i < object->low.materials_ids.size(); ++i) {
        GetMaterialJSon(object->low.materials_ids[i],
                        [object, i, onMaterialJsonDownloaded](const std::shared_ptr<MaterialJson>& record) {
                            if (!record) return;
                            object->low.materialJson[i] = record;
                            onMaterialJsonDownloaded(i);
                        });
    }
}

// Also loads a model from the disk into the pool, so after true the pool has it. Stored bytes that
// AddMesh refuses count as absent, and the search goes on to the server.
static bool IsModelAtHand(const std::string& modelId) {
    MeshBuffering& pool = MeshBuffering::Instance();
    if (pool.GetMeshObjectFromBuffer(modelId)) return true;
    const auto stored = DataProvider::Instance().dataCache.GetMeshBytesFromCache(modelId);
    return stored && pool.AddMesh(modelId, *stored);
}

// Resolves with false when the model can't be had at this moment.
static engine::Promise<bool> FetchModel(const std::string& modelId,
                                        const AssetResourceHandler::ModelReady& onModelReady) {
    // Copies of the promise share one outcome: the lambdas resolve theirs, and the caller sees it
    // in the one returned.
    const engine::Promise<bool> isSettled;
    // Takes the slot without a check, so it may run only directly after IsModelAtHand or AddMesh
    // has returned true.
    const auto deliver = [modelId, onModelReady, isSettled] {
        onModelReady(MeshBuffering::Instance().GetMeshObjectFromBuffer(modelId)->GetMesh());
        isSettled.Resolve(true);
    };
    if (IsModelAtHand(modelId)) {
        deliver();
        return isSettled;
    }
    CatalogueServer::Current().GetMeshFromId(
        modelId, [deliver, isSettled](const std::optional<engine::Bytes>& file, const std::string& id) {
            // No value means that the server couldn't be asked with success, which gives false and
            // leads to another try. An empty file is a final answer: it gives true, and
            // onModelReady is never called.
            if (!file || file->empty()) return isSettled.Resolve(file.has_value());
            // Parsing comes before caching, so that a page sent in place of the model isn't
            // written to the disk. It counts as a failure and is asked for again.
            if (!MeshBuffering::Instance().AddMesh(id, *file)) return isSettled.Resolve(false);
            DataProvider::Instance().dataCache.AddModelToCache(id, *file);
            deliver();
        });
    return isSettled;
}

void AssetResourceHandler::GetModelObject(const std::string& modelId, ModelReady onModelReady) {
    // A repeat starts with the pool again. When several callers wait for one model, the first
    // download that succeeds serves the others too.
    const auto fetch = [modelId, onModelReady] { return FetchModel(modelId, onModelReady); };
    fetch().Then([fetch](bool isSettled) {
        if (!isSettled) MissingAssets::Instance().AskAgain(fetch);
    });
}

// --- Materials ---

void AssetResourceHandler::GetMaterialJSon(const std::string& materialId,
                                           MaterialJsonReady onMaterialInfoReady) {
    if (const auto known = DataProvider::Instance().FindObjectMaterialJson(materialId))
        return onMaterialInfoReady(known);
    CatalogueServer::Current().GetMaterialById(
        materialId, [onMaterialInfoReady](const std::shared_ptr<MaterialJson>& record) {
            // A missing record isn't remembered, so the next call asks the server again.
            if (record) DataProvider::Instance().AddObjectMaterialJson(record);
            onMaterialInfoReady(record);
        });
}

void AssetResourceHandler::GetMaterial(OnMaterialReady onMaterialReady,
                                       const std::shared_ptr<MaterialJson>& materialJson,
                                       EntitySize objectSize) {
    const EntitySize size = objectSize == EntitySize::Null ? materialJson->materialSize : objectSize;
    const auto slot = MaterialBuffering::Instance().GetMaterialFromBuffer(materialJson->_id, size);
    if (slot) return onMaterialReady(slot->GetMaterial());
    // In these cases the callback never runs, not even with null, so a caller mustn't depend on an
    // answer.
    if (!materialJson->low || !MemoryUsage::Instance().IsThereAvailableMemory()) return;
    BuildMaterial(*materialJson, size, [=](const Shared<engine::Material>& material, bool isComplete) {
        // An incomplete material still goes to the caller but stays out of the pool, so the next
        // request builds it anew. The pool is searched by the record's id and filled by the
        // material's name, so the two must be equal. Pooling comes before the callback, in which
        // the caller may already repaint its material.
        if (isComplete) MaterialBuffering::Instance().AddMaterial(material->name, material, size);
        onMaterialReady(material);
    });
}

void AssetResourceHandler::GetMaterialById(const std::string& materialId, OnMaterialReady onMaterialReady) {
    GetMaterialJSon(materialId, [onMaterialReady](const std::shared_ptr<MaterialJson>& record) {
        if (record) GetMaterial(onMaterialReady, record);
    });
}

void AssetResourceHandler::SetMaterial(engine::MeshRenderer& meshRenderer, const std::string& materialId) {
    GetMaterialById(materialId,
                    [target = engine::Ref(meshRenderer)](const Shared<engine::Material>& material) {
                        if (target) target->SetMaterial(material);
                    });
}

// --- Pictures ---

void AssetResourceHandler::DownloadTextureById(const TexturePlatform& texturePlatform,
                                               const std::string& materialId,
                                               TextureReady onDownloadedTexture) {
    // Without an id there is no answer at all, not even null.
    if (materialId.empty()) return;
    TextureCompressionLoader::Instance().GetTexture(texturePlatform, materialId,
                                                    std::move(onDownloadedTexture));
}

void AssetResourceHandler::GetThumbnail(const ObjectJson& objectJson, ThumbnailReady onThumbnailReady) {
    GetObjectThumbnail(objectJson._id, objectJson.thumbnail, std::move(onThumbnailReady));
}

static bool IsAnImage(const std::string& name) {
    // Upper and lower case differ here: 02.PNG isn't taken for a picture.
    return name.find(".png") != std::string::npos || name.find(".jpg") != std::string::npos;
}

// Sorted by name: they are numbered in the order of the turn.
static void ReadTurntable(const engine::Bytes& archive,
                          const AssetResourceHandler::FramesReady& onTurntableReady) {
    // Spares the unpacking when the asker has moved on during the download. A downloaded archive
    // is in the cache by then, so a later request needn't fetch it again.
    if (!onTurntableReady.IsAwaited()) return;
    // Shared, because reading may go on after this function has returned.
    const auto frames = std::make_shared<std::vector<Shared<Sprite>>>();
    const auto addFrame = [frames](const std::string& path, engine::Bytes file) {
        auto picture = IsAnImage(path) ? engine::Texture::FromPicture(std::move(file)) : nullptr;
        // Drops other files in the archive as well as pictures that can't be decoded.
        if (!picture) return;
        auto frame = Shared<Sprite>::Make(std::move(picture));
        // Keeps what follows the last slash: frames/02.png becomes 02.png. Without a slash, rfind
        // gives npos, which wraps to 0 when 1 is added, so the whole path stays.
        frame->name = path.substr(path.rfind('/') + 1);
        frame->pixelsPerUnit = TURNTABLE_PIXELS_PER_UNIT;
        frames->push_back(std::move(frame));
    };
    // Then comes after Catch so that it also runs when reading failed. The asker gets an answer in
    // any case, with the frames read until then or none.
    CompressionHelper::ReadTarGz(archive, addFrame)
        .Catch([](const std::string& error) { engine::Log::Error("A turntable can't be read: " + error); })
        .Then([frames, onTurntableReady] {
            // Names compare as text: 02.png comes before 10.png, but 2.png would come after it, so
            // the numbers need leading zeros.
            std::sort(frames->begin(), frames->end(),
                      [](const Shared<Sprite>& a, const Shared<Sprite>& b) { return a->name < b->name; });
            onTurntableReady(*frames);
        });
}

void AssetResourceHandler::GetTurntable(const ObjectJson& objectJson, FramesReady onTurntableReady) {
    // The file's name is part of the key, so a product that gets another turntable doesn't show
    // the cached old one.
    const std::string cacheName = "obj_" + objectJson._id + "_" + objectJson.turntable;
    if (const auto archive = DataProvider::Instance().dataCache.GetDataFromCache(cacheName))
        return ReadTurntable(*archive, onTurntableReady);
    CatalogueServer::Current().GetBinaryById(
        "objects", objectJson._id, objectJson.turntable, [=](const std::optional<engine::Bytes>& archive) {
            // Nothing is cached here, so the next request tries the server again.
            if (!archive || archive->empty()) return onTurntableReady({});
            DataProvider::Instance().dataCache.AddDataToCache(cacheName, *archive);
            ReadTurntable(*archive, onTurntableReady);
        });
}

}  // namespace app
