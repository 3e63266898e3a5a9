// The ruler that gives an imported floor plan its scale: people lay it along a length that the drawing names,
// and type that length.
#pragma once

#include <optional>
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

// Metres as people type them and as drawings write them: with a comma or a point, and "m" behind them or not.
// Nothing for 0 or for anything with a sign, thousands marks or an exponent.
std::optional<float> ReadLength(std::string typed);

}  // namespace app
