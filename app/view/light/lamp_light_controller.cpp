/*
 * Gives lamps their point light and lets a panel adjust the chosen one. OnCreated ties the methods
 * to events, through which all the work arrives. SetLampLight remembers the lamp that is meant,
 * and the two setters after it act on that lamp and mark the project as changed.
 */
#include "app/view/light/lamp_light_controller.h"

#include "app/home/current_project.h"
#include "app/home/objects/light_controller.h"
#include "app/home/objects/object_entity.h"
#include "app/home/records/object_data.h"
#include "app/ui/events/panel_events.h"
#include "app/view/light/light_events.h"
#include "engine/graphics/light.h"

namespace app {

static constexpr float REACH = 8;  // of a lamp's light, in metres

void LampLightController::InstanceLight(engine::SceneObject& parent, engine::Vector3 pos,
                                        const LightData* lightData) {
    engine::SceneObject& lamp = engine::Scene::Create("Lamp light", &parent);
    lamp.pose.SetLocalPosition(pos);
    // The position is relative to the parent, but the rotation is the world's, so a turned parent
    // doesn't tilt the new light.
    lamp.pose.SetRotation({});
    auto& light = lamp.Add<engine::Light>(engine::LightKind::Point);
    light.SetRange(REACH);
    light.SetKelvin(WARMTHS.at(static_cast<size_t>(LightTemp::Neutral)).kelvin);
    auto& controller = lamp.Add<LightController>();
    // Comes after the neutral default so that stored settings can replace it; a lamp without any
    // keeps the default.
    if (lightData) controller.SetLightData(*lightData);
    // Raised last, so that listeners meet a lamp with its settings in place.
    SceneEvents::Trigger_LampLit(controller);
}

void LampLightController::OnCreated() {
    ObjectEntity::InstanceLights.Add(this, &LampLightController::InstanceLight);
    SceneEvents::OnSetLampLight.Add(this, &LampLightController::SetLampLight);
    SceneEvents::OnSetLampTemp.Add(this, &LampLightController::SetLampTemp);
    SceneEvents::OnSetLampIntensity.Add(this, &LampLightController::SetLampIntensity);
}

void LampLightController::SetLampLight(engine::Ref<LightController> lightController) {
    // An empty reference is kept too: it deselects the lamp, and the setters then do nothing.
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
    // Reached only with a lamp chosen, so a panel without one leaves the project unchanged.
    CurrentProject::Instance().projectHasChanges = true;
}

void LampLightController::SetLampIntensity(float intensity) {
    if (!CurrentLightController) return;
    CurrentLightController->SetLightIntensity(intensity);
    CurrentProject::Instance().projectHasChanges = true;
}

}  // namespace app
