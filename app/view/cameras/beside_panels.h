// Keeps the home beside the side panel. When that opens or closes, what was in the middle of the free screen
// slides along with it, and as much of the home stays in view. For pictures the camera looks straight there.
#pragma once

#include "app/view/cameras/camera_base_state.h"
#include "engine/math/shapes.h"
#include "engine/object/component.h"

namespace app {

// Stands beside SceneCameraManager.
class BesidePanels final : public engine::Component {
public:
    // The free part around the camera's axis, as shares of the screen: that which the view is made for, and
    // that of this moment.
    engine::Rect Free() const { return free; }
    static engine::Rect FreeNow();
    // A pose around a pivot that was made for one free part, as another part needs it.
    static CameraPositionAndRotation Fit(const CameraPositionAndRotation& pose, engine::Vector3 pivot,
                                         const engine::Rect& before, const engine::Rect& now);
    void BeginAnew();  // the view is being made for what is free now

    void OnCreated() override;
    void OnAfterFrame() override;

private:
    void MoveTo(const engine::Rect& next);

    engine::Rect free, from;
    engine::Vector2 shiftBefore;  // of the lens
    float way = 1;                // the share of it that is done
    bool hasPanel = false, hasPictures = false, isDue = false;
};

}  // namespace app
