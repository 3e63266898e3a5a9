// Keeps the home in the part of the screen that is free. When a panel opens or closes, what was in the middle
// slides along with it, and a home that was in view as a whole stays so; nearer views keep their scale. For
// pictures, and while it presents the home, the camera looks straight there. What has just been selected
// stays below the finger.
#pragma once

#include "app/core/settings/panel_type.h"
#include "app/view/cameras/camera_base_state.h"
#include "engine/math/shapes.h"
#include "engine/object/component.h"

namespace app {

class ObjectEntity;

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
    static CameraPositionAndRotation Fit(const CameraPositionAndRotation& pose, engine::Vector3 pivot,
                                         const engine::Rect& before, const engine::Rect& now, float widening);

    void Listen(PanelType type);
    void Aim();
    engine::Rect Goal() const;
    engine::Rect BelowFinger() const;
    bool ShowedHome() const;
    void FitHome();
    void MoveTo(const engine::Rect& next);

    engine::Rect free, from;
    engine::Vector2 shiftBefore;  // of the lens
    float way = 1;                // the share of it that is done
    // Of the last frame.
    engine::Matrix4 sight;
    engine::Vector2 screen;
    bool hasRoom = false;      // the home has stepped aside for the panel
    bool isSelection = false;  // the panel is about what people have tapped
    bool isNewHome = false;    // nobody has seen it yet
    bool isPresented = false;  // the home turns by itself
    bool hasPictures = false, isDue = false, keepsScale = false;
    engine::Rect belowFinger;
    engine::Ref<const ObjectEntity> selected;  // it may have moved
    engine::Vector3 tapped;                    // of anything else
};

}  // namespace app
