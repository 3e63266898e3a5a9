// Lines with lengths from the selected object to the walls around it.
#pragma once

#include "engine/object/singleton.h"

namespace app {

class ObjectEntity;
class WallObjectEntity;

class ObjectWallDistanceController final : public engine::Singleton<ObjectWallDistanceController> {
public:
    bool isEnabled = true;  // for objects on floors, by the measures panel

    void SetAssetDistances(ObjectEntity&) {}
    void SetAssetDistances() {}  // of the same object, which has moved or was hidden
    // Of an object on a wall, as the plan or the view around shows them. Also after it has moved.
    void SetWallAssetDistances2D(WallObjectEntity&) {}
    void SetWallAssetDistances3D(WallObjectEntity&) {}
    void HideLines() {}
    void DeleteLines() {}  // nothing is measured any more
};

}  // namespace app
