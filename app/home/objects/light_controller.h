// The light of a lamp: on or off, warm to cold, weak to strong. The lamp's bulbs glow in the same colour.
#pragma once

#include <memory>
#include <vector>

#include "app/home/objects/light_temp.h"
#include "engine/math/vector.h"
#include "engine/object/component.h"

namespace engine {
class Light;
}

namespace app {

struct LightData;
struct RenderLightSettings;

// Stands beside the Light of the lamp's first bulb, inside the lamp's object.
class LightController final : public engine::Component {
public:
    float CurrentIntensity = 1;
    LightTemp CurrentTemp = LightTemp::Neutral;
    bool LastStatus = true;  // on

    void TurnLight(bool isOn);
    void SetColorTemperature(LightTemp lightTemp, bool isOn);
    void SetLightIntensity(float value);
    void AddBulb(engine::Vector3 place);  // which shines as the first does

    LightData GetLightData() const;
    void SetLightData(const LightData& lightData);
    std::shared_ptr<RenderLightSettings> GetRenderLightData() const;
    // Of a light that is still to come: as it was stored or, for null, as usual.
    static std::shared_ptr<RenderLightSettings> GetRenderLightData(const LightData* lightData);

    void OnCreated() override;

private:
    std::vector<engine::Light*> Lights() const;  // of all bulbs
    void SetColorToEmissiveMaterial(bool isOn);

    // Numbers of the file format, which has more than can be shown: they are stored as they came.
    static constexpr int32_t POINT = 2, AUTOMATIC = 0, EACH_PIXEL = 1;
    int32_t type = POINT, mode = EACH_PIXEL;
};

}  // namespace app
