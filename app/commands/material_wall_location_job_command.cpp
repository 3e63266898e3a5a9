#include "app/commands/material_wall_location_job_command.h"

#include "app/catalogue/color_name.h"
#include "app/catalogue/data_provider.h"
#include "app/core/utils.h"

namespace app {

// A paint is called by its colour.
static std::string NameOf(const engine::Material& material) {
    const std::string id = Utils::GetMaterialNameId(material);
    const DataProvider& catalogue = DataProvider::Instance();
    const auto paint = catalogue.allPaintMaterialsData->Find(id);
    if (paint && paint->low) {
        for (const ColorsJson& one : paint->low->colors) {
            if (engine::Color::FromHex(one.color) == material.GetColor().WithAlpha(1)) return NameOf(one);
        }
    }
    const auto record = catalogue.FindMaterialConstructiveJson(id);
    return record ? record->GetMaterialNameLanguage() : "";
}

std::string MaterialWallLocationJobCommand::Summary() const {
    if (!_newMaterial) return {};
    return Localized("JOB_16", "Material elegido") + ": " + NameOf(*_newMaterial);
}

}  // namespace app
