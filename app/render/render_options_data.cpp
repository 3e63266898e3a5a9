/*
 * Joins an edition's render options with the present light and an order into the data that a
 * render engine reads. The parts fit together in this order: options from Installed, a light from
 * GetEnvironmentMode, its environment from CreateEnvironmentNode, and then the virtual
 * CreateRenderSceneData, whose override decides the type of scene. The home itself comes in
 * afterwards, through SetSceneTreeRootNode.
 */
#include "app/render/render_options_data.h"

#include <algorithm>

#include "app/core/settings/built_in.h"
#include "app/core/settings/configuration_installer.h"
#include "app/render/scene_data_builder.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/skybox_controller.h"
#include "app/view/scenery.h"
#include "embedded/RENDERS.h"

namespace app {

CyclesRenderEnvironment CyclesEnvironmentOptions::CreateEnvironmentNode() const {
    // Sky, rotation, place and time are read from Scenery at the call and written into the node;
    // film exposure, look and sun come from the options.
    const auto sky = Scenery::Instance().m_dirLightController->GetRenderHdriData();
    CyclesRenderEnvironment environment;
    environment.filmExposure = filmExposure;
    environment.colorLook = colorLook;
    environment.envType = envType;
    environment.ibl.iblIntensity = sky->hdrAmbientIntensity;
    environment.ibl.iblBackgroundLayer.hdrId = sky->hdrId;
    environment.ibl.iblBackgroundLayer.iblOffset.x =
        Scenery::Instance().m_skyboxController->GetSkyboxRotation();
    environment.ibl.iblBackgroundLayer.iblLayerIntensity = iblLayerIntensity;
    environment.locationAndTime = *Scenery::Instance().m_dirLightController->GetRenderLocationAndTime();
    environment.sun = sun;
    return environment;
}

const EngineOptionsData& EngineOptionsData::Installed() {
    static const auto BUILT_IN = ReadBuiltIn<CyclesRenderOptionsData>(embedded::RENDERS);
    const auto installed = ConfigurationInstaller::Instance().InstallSettings<EngineOptionsData>();
    // Options without environments are turned down too, because GetEnvironmentMode falls back on
    // front(), which needs at least one.
    if (!installed || installed->EnvironmentOptionsList.empty()) return BUILT_IN;
    return *installed;
}

const CyclesEnvironmentOptions& EngineOptionsData::GetEnvironmentMode(LightMode mode,
                                                                      app::LocationType locationType) const {
    const auto& all = EnvironmentOptionsList;
    const auto found = std::find_if(all.begin(), all.end(), [&](const CyclesEnvironmentOptions& one) {
        return one.EnvironmentMode == mode && one.LocationType == locationType;
    });
    return found == all.end() ? all.front() : *found;
}

std::shared_ptr<RenderSceneDataBase> CyclesRenderOptionsData::CreateRenderSceneData(
    const RenderOrder& order, const CyclesRenderEnvironment& environment) const {
    auto scene = std::make_shared<CyclesRenderSceneData>();
    scene->axisSetup = axisSetup;
    scene->environment = environment;
    scene->dependenciesType = dependenciesType;
    scene->renderSettings = renderSettings;
    // The shared settings are copied first and the order's choices written over them; the other
    // way round they would be lost. The preview keeps its own resolution and sampling level.
    scene->renderSettings.renderResolution = order.resolution;
    scene->renderSettings.sl = order.samplingLevel;
    scene->previewRenderSettings = previewRenderSettings;
    for (CyclesRenderSettings* settings : {&scene->renderSettings, &scene->previewRenderSettings})
        settings->watermark = ConfigurationInstaller::Instance().IsMurvale();
    return scene;
}

std::shared_ptr<RenderSceneDataBase> VorlaneRenderOptionsData::CreateRenderSceneData(
    const RenderOrder& order, const CyclesRenderEnvironment& environment) const {
    auto scene = std::make_shared<VorlaneRenderSceneData>();
    scene->axisSetup = axisSetup;
    scene->environment = environment;
    scene->renderSettings = renderSettings;
    scene->renderSettings.renderResolution = order.resolution;
    scene->renderSettings.sl = order.samplingLevel;
    return scene;
}

void VorlaneRenderSceneData::SetSceneTreeRootNode(std::shared_ptr<RenderGroupNode> root) {
    // A reference into the children, so the assignment below swaps the node inside the tree. There
    // has to be a first child, and it has to be a RenderCameraGroupNode: for another type the cast
    // throws std::bad_cast. The swap must come before root is moved away.
    auto& camera = root->children.front();
    camera =
        std::make_shared<VorlaneRenderCameraGroupNode>(dynamic_cast<const RenderCameraGroupNode&>(*camera));
    RenderSceneDataBase::SetSceneTreeRootNode(std::move(root));
}

}  // namespace app
