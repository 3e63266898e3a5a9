/*
 * Finds the material for a choice, paints it if a colour was recorded, and only then hands it on.
 */
#include "app/home/shell/surface_material.h"

#include "app/home/records/material_data.h"

namespace app {

void LoadSurfaceMaterial(const std::shared_ptr<MaterialData>& choice, const std::string& defaultMaterialId,
                         AssetResourceHandler::OnMaterialReady onMaterialReady) {
    // Holds the choice by shared pointer, so the record is still there if the material arrives
    // after this function has returned.
    const auto paint = [choice, onMaterialReady](const engine::Shared<engine::Material>& material) {
        // Records of older files say nothing of paint.
        if (!choice->mainColor.empty()) choice->ApplyPaintOptionsToMaterial(*material);
        onMaterialReady(material);
    };
    AssetResourceHandler::GetMaterialById(choice->ExistData() ? choice->materialId : defaultMaterialId,
                                          paint);
}

}  // namespace app
