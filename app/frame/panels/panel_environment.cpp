#include "app/frame/panels/panel_environment.h"

#include <algorithm>
#include <utility>

#include "app/browser/light/dir_light_toggle.h"
#include "app/browser/light/hdr_toggle.h"
#include "app/browser/light/radial_dir_light_slider.h"
#include "app/catalogue/data_provider.h"
#include "app/catalogue/records/hdri_material_json.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/panels/component_header.h"
#include "app/view/light/directional_light_controller.h"
#include "embedded/BLUE_SKY.h"

namespace app {

using namespace engine::build;

static std::shared_ptr<HdriMaterialJson> BuiltInSky() {
    const std::string_view file = embedded::BLUE_SKY;
    static const auto blue = engine::Shared<engine::Sprite>::Make(
        engine::Texture::FromPicture(engine::Bytes(file.begin(), file.end())));
    auto sky = std::make_shared<HdriMaterialJson>();
    sky->_id = DirectionalLightController::defaultHdrId;
    sky->m_thumbnail = blue;
    return sky;
}

// The built-in sky first. The shop may have a record of its own for it.
static HdriMaterialJsonList Skies() {
    HdriMaterialJsonList skies = DataProvider::Instance().currentHdriMaterialsData->materialsInfo;
    const auto isBuiltIn = [](const auto& one) {
        return one->_id == DirectionalLightController::defaultHdrId;
    };
    std::sort(skies.begin(), skies.end(), [&](const auto& a, const auto& b) {
        return std::pair(!isBuiltIn(a), a->_id) < std::pair(!isBuiltIn(b), b->_id);
    });
    if (skies.empty() || !isBuiltIn(skies.front())) skies.insert(skies.begin(), BuiltInSky());
    if (!skies.front()->m_thumbnail) skies.front()->m_thumbnail = BuiltInSky()->m_thumbnail;
    return skies;
}

void PanelEnvironment::Populate(const Options&) {
    Add<ComponentHeader>(Localized("ENV_07", "Ambiente"));
    Piece content = AddContent();

    Piece day = AddSection(content, Localized("ENV_08", "Momento del día"));
    Piece moments = Row(day).FillWidth().Gap(6);
    for (const LightMode moment :
         {LightMode::dawn, LightMode::sunny, LightMode::cloudy, LightMode::sunset, LightMode::night})
        DirLightToggle::Make(moments, moment);

    Piece sun = AddSection(content, Localized("ENV_09", "Posición del sol"));
    Piece dials = Row(sun).FillWidth().Gap(12);
    RadialDirLightSlider::Make(dials, DirLightRotationType::Horizontal);
    RadialDirLightSlider::Make(dials, DirLightRotationType::Vertical);

    Piece sky = AddSection(content, Localized("ENV_14", "Cielo"));
    Piece skies = Grid(sky, 2).Gap({12, 14});
    for (const auto& one : Skies()) {
        HDRToggle& tile = HDRToggle::Make(skies);
        one->m_thumbnail ? tile.PopulateDefault(one) : tile.Populate(one);
    }
}

}  // namespace app
