// Keeps what people work on in the part of the screen that is free: what is selected, with its room, or else
// the home. When a panel opens, the view moves only as far as that needs, and goes back when it closes. A
// home that was in view as a whole stays so; nearer views keep their scale. For pictures, and while it
// presents the home, the camera looks straight there. While something is carried out of a panel that steps
// aside for that, the plan stays where it is. In 3D the whole home is seen as large as it can be, and then
// again what was there before.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "app/view/cameras/camera_base_state.h"
#include "engine/math/shapes.h"
#include "engine/object/component.h"

namespace app {

class Entity;

// Stands beside SceneCameraManager.
class BesidePanels final : public engine::Component {
public:
    // The free part around the camera's axis, as shares of the screen: that which the view is made for, and
    // that of this moment.
    engine::Rect Free() const { return free; }
    static engine::Rect FreeNow();
    bool ShowedHome() const;  // all of it, in the last frame
    // A pose around a pivot that was made for one free part, as another part needs it.
    static CameraPositionAndRotation Fit(const CameraPositionAndRotation& pose, engine::Vector3 pivot,
                                         const engine::Rect& before, const engine::Rect& now);
    static CameraPositionAndRotation Fit(const CameraPositionAndRotation& pose, engine::Vector3 pivot,
                                         const engine::Rect& before, const engine::Rect& now, float widening);
    // From the middle of the screen to that of a part, if the camera sees so many metres from top to bottom.
    static engine::Vector3 Aside(const engine::Rect& part, float height);
    void BeginAnew();  // the view is being made for what is free now

    void OnCreated() override;
    void OnStart() override;
    void OnAfterFrame() override;

private:
    using Points = std::vector<engine::Vector3>;

    CameraBaseState* View() const;  // null: it waits
    void Aim();
    bool AimForCarrying(const CameraBaseState& view);
    void FitHome();
    void Forget();
    bool Showed(const Points& points) const;
    Points WorkedOn() const;
    // The part that the view has to be made for when the panel comes, or nothing: for what is free then.
    std::optional<engine::Rect> MakeRoom() const;
    std::optional<engine::Rect> Beside(const Points& points) const;
    CameraView MadeFor(const engine::Rect& next) const;
    CameraView Glided(float share) const;
    engine::Matrix4 SightOf(const CameraView& view) const;
    void MoveTo(const engine::Rect& next);

    engine::Rect free, from;
    std::optional<engine::Rect> goal;  // if it isn't what is free now
    engine::Vector2 shiftBefore;       // of the lens
    struct Look {
        CameraView view;
        engine::Rect part;
    };
    std::optional<Look> beforeCarrying;
    std::optional<CameraView> glide;  // the whole way, without turning
    float way = 1;                    // the share of it that is done
    // Of the last frame.
    engine::Matrix4 sight;
    engine::Rect wasFree;
    std::pair<engine::Vector2, engine::Rect> screen;  // and what of it is safe from notches
    bool isNewHome = false;                           // nobody has seen it yet
    bool isPresented = false;                         // the home turns by itself
    bool isFlying = false;                            // from one view to another
    bool hasPanel = false, hasPictures = false, isDue = false, keepsScale = false;
    engine::Ref<Entity> selected;
};

}  // namespace app
