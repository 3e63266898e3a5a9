// Lines with lengths from the selected object to the walls around it.
#pragma once

#include "app/editing/measures/measuring_line.h"
#include "app/placement/object_pose.h"
#include "engine/object/singleton.h"

namespace app {

class ObjectEntity;
class WallEntity;
class WallObjectEntity;

class ObjectWallDistanceController final : public engine::Singleton<ObjectWallDistanceController> {
public:
    bool isEnabled = true;  // for objects on floors, by the measures panel

    // In the plan, to each wall of its room. From now on they follow it.
    void SetAssetDistances(ObjectEntity& object);
    void SetAssetDistances();  // of the same object, when its lines were hidden or walls have changed
    // Of an object on a wall, as the plan or the view around shows them. Also after it has moved.
    void SetWallAssetDistances2D(WallObjectEntity& object);
    void SetWallAssetDistances3D(WallObjectEntity& object);
    void HideLines();
    void DeleteLines();  // nothing is measured any more

    void OnCreated() override;
    void OnAfterFrame() override;

private:
    void CalculateFloorDistances(ObjectEntity& object);
    void MeasureToWall(ObjectEntity& object, const WallEntity& wall);

    engine::Ref<ObjectEntity> selectedEntity;  // on a floor
    ObjectPose measured;                       // where its lines were drawn
    MeasuringLines planLines{MeasuringLine::View::Plan}, aroundLines{MeasuringLine::View::Around};
};

}  // namespace app
