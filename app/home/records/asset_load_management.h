// Fetches what stored rooms and objects need before they are built: models, materials and their textures.
// Each file is fetched once, however many objects show it, and what is in memory already is kept there.
#pragma once

#include <memory>
#include <vector>

#include "app/home/records/asset_material_data.h"
#include "engine/time/promise.h"

namespace app {

//     AssetLoadManagement::ResetMemorySlots();
//     loading.ResetAssetLoading();
//     loading.SetAssetMaterialData(project->locationData);
//     co_await loading.LoadMaterialData();
class AssetLoadManagement {
public:
    // From now on nothing in memory counts as used; a prefetch marks what it needs.
    static void ResetMemorySlots();

    void ResetAssetLoading();
    void SetAssetMaterialData(const std::vector<std::shared_ptr<LocationData>>& rooms);
    void SetAssetMaterialData(const std::vector<std::shared_ptr<Object3dData>>& objects);

    // Resolves when everything has arrived or turned out to be missing. Then the physics simulation is on.
    engine::Promise<> LoadMaterialData();
    void CleanCallbacks() { _onLoadCompleted = nullptr; }  // the promise will never resolve

private:
    std::vector<AssetMaterialData> _assetMaterialData;
    std::shared_ptr<engine::Promise<>> _onLoadCompleted;
};

}  // namespace app
