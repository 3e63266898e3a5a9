// Keeps materials as they were built, by catalogue id and size class.
#pragma once

#include "app/catalogue/assets/asset_buffering.h"
#include "engine/graphics/material.h"

namespace app {

class MaterialSlot : public AssetSlot<engine::Material> {
public:
    using AssetSlot::AssetSlot;
    engine::Shared<engine::Material> GetMaterial() { return Take()->Copy(); }  // to be painted, say
};

class MaterialBuffering : public Service<MaterialBuffering>, public AssetBuffering<MaterialSlot> {
public:
    void AddMaterial(const std::string& materialId, const engine::Shared<engine::Material>& mat,
                     EntitySize objectSize) {
        Add(KeyOf(materialId, objectSize), MaterialSlot(mat->Copy()));
    }
    // Null when there is none. Asking doesn't mark it as used; taking the material does.
    std::shared_ptr<MaterialSlot> GetMaterialFromBuffer(const std::string& id, EntitySize size) const {
        return FindSlot(KeyOf(id, size));
    }
    bool ExistMaterialInBuffer(const std::string& id, EntitySize size) const {
        return GetMaterialFromBuffer(id, size) != nullptr;
    }
};

}  // namespace app
