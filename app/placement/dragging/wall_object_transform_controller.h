// Moves the selected object along its wall and onto others.
#pragma once

#include "app/editing/scene_pointer.h"
#include "engine/object/singleton.h"

namespace app {

class WallObjectEntity;

class WallObjectTransformController final : public engine::Singleton<WallObjectTransformController>,
                                            PointerUser {
public:
    engine::Ref<WallObjectEntity> selectedAsset;

    void SetSelectedObject(WallObjectEntity&) {}
    void ClearElementSelected() {}
    void UpdateUI(WallObjectEntity&) {}  // undo or redo has moved it

private:
    bool TakesPress() override { return false; }
};

}  // namespace app
