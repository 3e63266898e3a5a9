// Lines with the free distance from the selected object to the furniture on its four sides.
#pragma once

#include <optional>

#include "app/editing/measures/measuring_line.h"
#include "app/placement/object_pose.h"
#include "engine/object/singleton.h"

namespace app {

class ObjectEntity;

class ObjectToObjectDistanceController final : public engine::Singleton<ObjectToObjectDistanceController> {
public:
    bool isEnabled = false;  // by the measures panel

    void SetAssetSelected(ObjectEntity& selectedAsset);
    void HideLines();
    void DestroyLines();  // nothing is measured any more

    void OnCreated() override;
    void OnAfterFrame() override;

private:
    void Measure(ObjectEntity& object);
    void MeasureSide(ObjectEntity& object, engine::Vector3 outwards, const engine::Bounds& shape);

    engine::Ref<ObjectEntity> m_selectedAsset;
    std::optional<ObjectPose> measured;  // where the lines were drawn
    MeasuringLines lines{MeasuringLine::View::Plan};
};

}  // namespace app
