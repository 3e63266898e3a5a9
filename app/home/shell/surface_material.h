// What floors and ceilings are made of.
#pragma once

#include <memory>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/home/records/records_fwd.h"

namespace app {

// The chosen material with its paint, or the default one where none has been chosen.
void LoadSurfaceMaterial(const std::shared_ptr<MaterialData>& choice, const std::string& defaultMaterialId,
                         AssetResourceHandler::OnMaterialReady onMaterialReady);

}  // namespace app
