#include "app/view/light/lamp_light_controller.h"

#include "app/placement/dragging/object_transform_controller.h"
#include "app/placement/dragging/wall_object_transform_controller.h"
#include "app/projects/object_data.h"
#include "app/projects/save_and_load_manager.h"
#include "app/scene/objects/object_entity.h"
#include "app/ui/panels/panel_events.h"
#include "app/view/light/light_controller.h"
#include "app/view/light/light_events.h"
#include "engine/graphics/light.h"

namespace app {

static constexpr float REACH = 8;  // of a lamp's light, in metres

static bool IsSelected(const engine::SceneObject& model) {
    const auto* lamp = model.GetAbove<ObjectEntity>();
    return lamp && (ObjectTransformController::Instance()->selectedAsset == lamp ||
                    WallObjectTransformController::Instance()->selectedAsset.Get() == lamp);
}

void LampLightController::InstanceLight(engine::SceneObject& parent, engine::Vector3 pos,
                                        const LightData* lightData) {
    engine::SceneObject& lamp = engine::Scene::Create("Lamp light", &parent);
    lamp.pose.SetLocalPosition(pos);
    lamp.pose.SetRotation({});
    lamp.Add<engine::Light>(engine::LightKind::Point).SetRange(REACH);
    auto& controller = lamp.Add<LightController>();
    if (lightData) controller.SetLightData(*lightData);
    // Its options wait for it. Those of another object aren't disturbed.
    if (!IsSelected(parent)) return;
    UIEvents::Trigger_ShowExtraPanel(ExtraPanelType::LampIlumination);
    SceneEvents::Trigger_SetLampLight(controller);
}

void LampLightController::OnCreated() {
    ObjectEntity::InstanceLights.Add(this, &LampLightController::InstanceLight);
    SceneEvents::OnSetLampLight.Add(this, &LampLightController::SetLampLight);
    SceneEvents::OnSetLampTemp.Add(this, &LampLightController::SetLampTemp);
    SceneEvents::OnSetLampIntensity.Add(this, &LampLightController::SetLampIntensity);
}

void LampLightController::SetLampLight(engine::Ref<LightController> lightController) {
    CurrentLightController = lightController;
    if (!lightController) return;
    UIEvents::Trigger_ConfigurePanelLampLightToggle(lightController->CurrentTemp,
                                                    lightController->LastStatus);
    UIEvents::Trigger_ConfigurePanelLampLightSlider(lightController->CurrentIntensity);
}

void LampLightController::SetLampTemp(LightTemp temp, bool isOn) {
    if (!CurrentLightController) return;
    CurrentLightController->TurnLight(isOn);
    CurrentLightController->SetColorTemperature(temp, isOn);
    SaveAndLoadManager::Instance().projectHasChanges = true;
}

void LampLightController::SetLampIntensity(float intensity) {
    if (!CurrentLightController) return;
    CurrentLightController->SetLightIntensity(intensity);
    SaveAndLoadManager::Instance().projectHasChanges = true;
}

}  // namespace app
