/*
 * Fills the panel for the PaintedSurface in argument 0: the surface picks the title and goes to
 * the material list, and a panel of type WALL gets a molding choice above that list.
 */
#include "app/browser/panel_materials.h"

#include "app/browser/component_material_list.h"
#include "app/browser/component_molding_choice.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/panels/component_header.h"

namespace app {

void PanelMaterials::Populate(const Options& args) {
    const auto surface = OptionAt<PaintedSurface>(args, 0);
    Add<ComponentHeader>(surface.IsFloor() ? LocalizationHelper::TextOr("MAT_01", "Materiales de suelo")
                                           : LocalizationHelper::TextOr("MAT_02", "Materiales de pared"));
    if (panelType == PanelType::WALL) Add<ComponentMoldingChoice>(surface);
    Add<ComponentMaterialList>(surface);
}

}  // namespace app
