/*
 * Turns stored rooms and objects into one batch of downloads and tells the caller when the batch
 * is through. SetAssetMaterialData gathers the catalogue ids of each part; LoadMaterialData then
 * has Prefetch sort them into what is in memory, which is marked as used, and what has to be
 * fetched. Finish waits for the requests, turns physics on and resolves the caller's promise.
 * Gathering only appends, so ResetAssetLoading has to come before a new set of rooms.
 */
#include "app/home/records/asset_load_management.h"

#include <set>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/assets/material_buffering.h"
#include "app/catalogue/assets/mesh_buffering.h"
#include "app/catalogue/assets/missing_assets.h"
#include "app/catalogue/assets/texture_buffering.h"
#include "app/catalogue/assets/texture_compression_loader.h"
#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/data_provider.h"
#include "app/home/records/location_data.h"
#include "engine/physics/physics.h"

namespace app {
namespace {

using engine::Promise;

// The way from stored records to downloads.
class Prefetch {
public:
    // A material is keyed by id and size, so two objects of different EntitySize that share one
    // ask for it twice, while a model they share is asked for once.
    void Add(const ObjectJson& object) {
        const EntitySize size = TextureCompressionLoader::SetupObjectSize(object.info.dimensions);
        for (const std::string& id : object.low.materials_ids) {
            if (pairs.emplace(id, size).second) FetchMaterialRecord(id, size);
        }
        if (models.insert(object.low.model3D_id).second) FetchModel(object.low.model3D_id);
    }

    void Add(const std::shared_ptr<MaterialJson>& ofSurface) {
        // A floor brings the material of its baseboards.
        if (!ofSurface->baseboard_id.empty()) {
            if (const auto baseboard =
                    DataProvider::Instance().FindObjectMaterialJson(ofSurface->baseboard_id)) {
                // Baseboards count as small whatever the floor's size, and the record has to say
                // so too, not just the list entry.
                baseboard->materialSize = EntitySize::Small;
                Need(baseboard, EntitySize::Small);
            }
        }
        Need(ofSurface, ofSurface->materialSize);
    }

    // Of the materials that are known by now; other textures come with their material.
    Promise<> FetchTextures() {
        // The loop walks a copy, since a material record that comes in meanwhile is appended to
        // the shared list and would upset the iteration.
        for (const auto& [material, size] : std::vector(*materials)) {
            if (!material->low) continue;
            FetchTexture(*material, &MaterialLow::albedo, size);
            FetchTexture(*material, &MaterialLow::roughness, size);
            FetchTexture(*material, &MaterialLow::normal, size);
        }
        // Waits for the requests made up to here, so each Add has to come before this call.
        return engine::All(downloads);
    }

private:
    using Material = std::pair<std::shared_ptr<MaterialJson>, EntitySize>;

    // The callback gets a copy that shares its state with the entry in the list, so resolving the
    // copy settles what the load waits for.
    Promise<> NewDownload() { return downloads.emplace_back(); }

    void FetchMaterialRecord(const std::string& id, EntitySize size) {
        // The callback holds the list and not the Prefetch, which is gone once LoadMaterialData
        // returns. It resolves without a record too, or one missing material would hold up the
        // whole load.
        AssetResourceHandler::GetMaterialJSon(id, [list = materials, size, fetched = NewDownload()](
                                                      const std::shared_ptr<MaterialJson>& record) {
            if (record) Need(*list, record, size);
            fetched.Resolve();
        });
    }

    void FetchModel(const std::string& id) {
        if (const auto slot = MeshBuffering::Instance().GetMeshObjectFromBuffer(id))
            return slot->MarkAsUsed();
        // Leaving before NewDownload matters: a promise without a request would never resolve, and
        // the load would wait forever.
        if (id.empty() || DataProvider::Instance().dataCache.HasModel(id)) return;
        CatalogueServer::Current().GetMeshFromId(
            id,
            [fetched = NewDownload()](const std::optional<engine::Bytes>& file, const std::string& modelId) {
                if (file) MeshBuffering::Instance().AddMesh(modelId, *file);
                fetched.Resolve();
            });
    }

    void FetchTexture(const MaterialJson& material, TexturePlatform MaterialLow::*use, EntitySize size) {
        const TexturePlatform& files = (*material.low).*use;
        // The path is made from files and size, not from the material, so two materials with the
        // same files at one size make one request.
        if (!textures.insert(TextureCompressionLoader::GetTexturePath(files, size)).second) return;
        TextureCompressionLoader::Instance().GetTexture(
            files, material._id, [fetched = NewDownload()](bool) { fetched.Resolve(); }, size,
            use == &MaterialLow::normal);
    }

    void Need(const std::shared_ptr<MaterialJson>& record, EntitySize size) {
        Need(*materials, record, size);
    }
    // Static, so that the callback of FetchMaterialRecord can use it without a Prefetch. Entries
    // are compared by record pointer and size: ten walls with one record at one size leave a
    // single entry.
    static void Need(std::vector<Material>& list, const std::shared_ptr<MaterialJson>& record,
                     EntitySize size) {
        if (const auto slot = MaterialBuffering::Instance().GetMaterialFromBuffer(record->_id, size)) {
            slot->MarkAsUsed();
            // A buffered material isn't put on the list, so FetchTextures won't see it and its
            // textures have to be marked here.
            if (record->low) MarkTexturesAsUsed(*record, size);
        } else if (std::find(list.begin(), list.end(), Material(record, size)) == list.end()) {
            list.emplace_back(record, size);
        }
    }

    static void MarkTexturesAsUsed(const MaterialJson& material, EntitySize size) {
        for (const auto& files : {material.low->albedo, material.low->normal, material.low->roughness}) {
            TextureCompressionLoader::MarkAsUsed(files, material._id, size);
        }
    }

    // Records that arrive later still find their list.
    const std::shared_ptr<std::vector<Material>> materials = std::make_shared<std::vector<Material>>();
    std::set<std::pair<std::string, EntitySize>> pairs;
    std::set<std::string> models, textures;
    std::vector<Promise<>> downloads;
};

// Parameters are taken by value because the routine outlives the call that starts it. The weak
// pointer lets CleanCallbacks or a newer load drop the answer; physics is turned on even then.
engine::Routine Finish(Promise<> downloads, std::weak_ptr<Promise<>> onLoadCompleted) {
    co_await downloads;
    co_await engine::NextFrame();
    engine::Physics::SetSimulating(true);
    if (const auto caller = onLoadCompleted.lock()) caller->Resolve();
}

}  // namespace

// Has to run before LoadMaterialData, as it would wipe the marks that the prefetch sets.
void AssetLoadManagement::ResetMemorySlots() {
    MissingAssets::Instance().Forget();
    TextureBuffering::Instance().ResetUseState();
    MaterialBuffering::Instance().ResetUseState();
    MeshBuffering::Instance().ResetUseState();
}

void AssetLoadManagement::ResetAssetLoading() {
    CleanCallbacks();
    _assetMaterialData.clear();
}

void AssetLoadManagement::SetAssetMaterialData(const std::vector<std::shared_ptr<LocationData>>& rooms) {
    for (const auto& room : rooms) {
        if (room->CeilingData) _assetMaterialData.emplace_back(*room->CeilingData);
        if (room->FloorData) _assetMaterialData.emplace_back(*room->FloorData);
        for (const auto& wall : room->WallData) _assetMaterialData.emplace_back(*wall);
        for (const auto& object : room->Object3dData) _assetMaterialData.emplace_back(*object);
        for (const auto& lamp : room->LightObjectData) _assetMaterialData.emplace_back(*lamp);
    }
}

void AssetLoadManagement::SetAssetMaterialData(const std::vector<std::shared_ptr<Object3dData>>& objects) {
    for (const auto& object : objects) _assetMaterialData.emplace_back(*object);
}

Promise<> AssetLoadManagement::LoadMaterialData() {
    Prefetch prefetch;
    for (const AssetMaterialData& one : _assetMaterialData) {
        for (const auto& object : one.FindObjectJsonById()) prefetch.Add(*object);
    }
    for (const AssetMaterialData& one : _assetMaterialData) {
        for (const auto& material : one.FindMaterialJsonsById()) prefetch.Add(material);
    }
    // This releases the promise of a former load, so one still under way no longer answers its
    // caller.
    _onLoadCompleted = std::make_shared<Promise<>>();
    engine::Routines::Start(Finish(prefetch.FetchTextures(), _onLoadCompleted));
    return *_onLoadCompleted;
}

}  // namespace app
