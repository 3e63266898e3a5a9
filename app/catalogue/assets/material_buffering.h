// Keeps built materials, by catalogue id and size class.
#pragma once

#include "app/catalogue/assets/asset_buffering.h"
#include "engine/graphics/material.h"

namespace app {

class MaterialSlot : public AssetSlot<engine::Material> {
public:
    explicit MaterialSlot(const engine::Shared<engine::Material>& one)
        : AssetSlot(one), asBuilt(one->Copy()) {}
    // Whoever had it before may have painted it: the next one gets it as it was built.
    engine::Shared<engine::Material> GetMaterial() {
        if (!IsUsed() && IsPainted(*Take())) Replace(asBuilt->Copy());
        return Take();
    }

private:
    bool IsPainted(const engine::Material& now) const {
        return !asBuilt->LooksLike(now) || asBuilt->GetNumber("_BumpScale") != now.GetNumber("_BumpScale") ||
               asBuilt->GetNumber("_Glossiness") != now.GetNumber("_Glossiness");
    }

    engine::Shared<engine::Material> asBuilt;
};

class MaterialBuffering : public Service<MaterialBuffering>, public AssetBuffering<MaterialSlot> {
public:
    void AddMaterial(const std::string& materialId, const engine::Shared<engine::Material>& mat,
                     EntitySize objectSize) {
        Add(KeyOf(materialId, objectSize), MaterialSlot(mat));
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
