// Gives lamps their light, and carries out what the inspector's lamp options ask for.
#pragma once

#include "app/home/objects/light_temp.h"
#include "engine/math/vector.h"
#include "engine/object/component.h"

namespace app {

class LightController;
struct LightData;

class LampLightController final : public engine::Component {
public:
    engine::Ref<LightController> CurrentLightController;  // the lamp whose options are shown

    // Inside the lamp's model, where its bulb is, and as it was stored. Models ask for it as soon as they are
    // in.
    void InstanceLight(engine::SceneObject& parent, engine::Vector3 pos, const LightData* lightData);

    void OnCreated() override;

private:
    void SetLampLight(engine::Ref<LightController> lightController);
    void SetLampTemp(LightTemp temp, bool isOn);
    void SetLampIntensity(float intensity);
};

}  // namespace app
