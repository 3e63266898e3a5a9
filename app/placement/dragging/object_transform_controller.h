// Moves and turns the selected object on a floor.
#pragma once

#include "app/editing/scene_pointer.h"
#include "engine/object/singleton.h"

namespace app {

class ObjectEntity;

class ObjectTransformController final : public engine::Singleton<ObjectTransformController>, PointerUser {
public:
    engine::Ref<ObjectEntity> selectedAsset;
    bool blockMovement = false;  // while a ruler is dragged

    void SetSelectedObject(ObjectEntity&) {}
    void ClearElementSelected() {}
    void UpdateUI(ObjectEntity&) {}  // undo or redo has moved it

private:
    bool TakesPress() override { return false; }
};

}  // namespace app
