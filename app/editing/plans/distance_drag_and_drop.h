// The free ruler: tells how far apart any two points of the plan are.
#pragma once

#include "app/editing/plans/drag_and_drop.h"

namespace app {

class DistanceDragAndDrop final : public DragAndDrop {
public:
    void OnCreated() override;

private:
    void Follow() override;

    engine::Ref<engine::Label> length;
};

}  // namespace app
