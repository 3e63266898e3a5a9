// The ruler that gives an imported floor plan its scale: people lay it along a length that the drawing names,
// and type that length.
#pragma once

#include <string>

#include "app/editing/plans/drag_and_drop.h"

namespace app {

class DistanceDragAndDropPlane final : public DragAndDrop {
public:
    void OnCreated() override;
    void OnStart() override;

private:
    void Follow() override;
    void AskForLength();
    void OnPopupResponse(const std::string& typed);

    engine::Ref<engine::Button> okButton;
};

}  // namespace app
