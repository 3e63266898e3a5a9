// The width and height that people type for doors and windows made to measure.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "engine/ui/build.h"

namespace app {

class JoinerySize final : public engine::Component {
public:
    static constexpr float MIN_SCALABLEJOINERY_SIZE = 30;  // centimetres
    static float GetMaximunHeight();                       // centimetres: what fits under the ceiling

    void Build(const std::shared_ptr<ObjectJson>& product);

    engine::Event<bool> onChange;  // whether it can be made like that

private:
    void MeasuresConfig();

    std::shared_ptr<ObjectJson> m_objectJson;  // gets each valid size, for whoever places it
    engine::Ref<engine::InputField> length, height;
    engine::Ref<engine::SceneObject> limits;
};

}  // namespace app
