// Lines with the free distance from the selected object to the furniture on its four sides.
#pragma once

#include "engine/object/singleton.h"

namespace app {

class ObjectEntity;

class ObjectToObjectDistanceController final : public engine::Singleton<ObjectToObjectDistanceController> {
public:
    bool isEnabled = false;  // by the measures panel

    void SetAssetSelected(ObjectEntity&) {}
    void HideLines() {}
    void DestroyLines() {}  // nothing is measured any more
};

}  // namespace app
