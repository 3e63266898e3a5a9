#include "app/render/render_options_data.h"

#include <algorithm>

#include "app/core/settings/built_in.h"
#include "app/core/settings/configuration_installer.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/skybox_controller.h"
#include "app/world_manager.h"
#include "embedded/RENDERS.h"

namespace app {

CyclesRenderEnvironment CyclesEnvironmentOptions::CreateEnvironmentNode() const {
    const WorldManager& world = *WorldManager::Instance();
    const auto sky = world.m_dirLightController->GetRenderHdriData();
    CyclesRenderEnvironment environment;
    environment.filmExposure = filmExposure;
    environment.colorLook = colorLook;
    environment.envType = envType;
    environment.ibl.iblIntensity = sky->hdrAmbientIntensity;
    environment.ibl.iblBackgroundLayer.hdrId = sky->hdrId;
    environment.ibl.iblBackgroundLayer.iblOffset.x = world.m_skyboxController->GetSkyboxRotation();
    environment.ibl.iblBackgroundLayer.iblLayerIntensity = iblLayerIntensity;
    environment.locationAndTime = *world.m_dirLightController->GetRenderLocationAndTime();
    environment.sun = sun;
    return environment;
}

const CyclesRenderOptionsData& CyclesRenderOptionsData::Installed() {
    static const auto BUILT_IN = ReadBuiltIn<CyclesRenderOptionsData>(embedded::RENDERS);
    const auto installed = ConfigurationInstaller::Instance().InstallSettings<CyclesRenderOptionsData>();
    return installed && !installed->EnvironmentOptionsList.empty() ? *installed : BUILT_IN;
}

const CyclesEnvironmentOptions& CyclesRenderOptionsData::GetEnvironmentMode(
    LightMode mode, app::LocationType locationType) const {
    const auto& all = EnvironmentOptionsList;
    const auto found = std::find_if(all.begin(), all.end(), [&](const CyclesEnvironmentOptions& one) {
        return one.EnvironmentMode == mode && one.LocationType == locationType;
    });
    return found == all.end() ? all.front() : *found;
}

}  // namespace app
