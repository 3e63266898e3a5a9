// Lamps, sun and sky, and the controls that show them.
#pragma once

#include "app/core/hub_event.h"
#include "app/home/objects/light_temp.h"
#include "app/view/light/light_mode.h"
#include "engine/object/object.h"

namespace app {

class LightController;

namespace UIEvents {

// The lamp strip shows what the selected lamp does.
HUB_EVENT(ConfigurePanelLampLightToggle, (LightTemp temp, bool isOn));
HUB_EVENT(ConfigurePanelLampLightSlider, (float value));
HUB_EVENT(LightToggleEvent, (LightMode previous, LightMode current));

}  // namespace UIEvents

namespace SceneEvents {

HUB_EVENT(LampLit, (engine::Ref<LightController> lightController));       // it has just got its light
HUB_EVENT(SetLampLight, (engine::Ref<LightController> lightController));  // the lamp that the others mean
HUB_EVENT(SetLampTemp, (LightTemp temp, bool isOn));
HUB_EVENT(SetLampIntensity, (float intensity));

}  // namespace SceneEvents

}  // namespace app
