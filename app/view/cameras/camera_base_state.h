// One way of looking at the home: from above, around, walking through.
#pragma once

#include <array>

#include "app/ui/events/camera_button_action.h"
#include "app/view/cameras/zoom_value.h"
#include "engine/math/matrix.h"
#include "engine/math/quaternion.h"
#include "engine/math/shapes.h"
#include "engine/object/object.h"

namespace engine {
class Camera;
}

namespace app {

class SceneCameraManager;

struct CameraPositionAndRotation {
    engine::Vector3 position;
    engine::Quaternion rotation;
};
struct CameraView {
    CameraPositionAndRotation pose;
    float size;  // of the plan
};

// SceneCameraManager owns the modes and calls the one that is current.
class CameraBaseState : public engine::Object {
public:
    // Of the lens, in millimetres.
    static constexpr float MAIN_FOCAL_LENGTH = 20, FOCAL_LENGTH_MIN = 14, FOCAL_LENGTH_MEDIUM = 22,
                           FOCAL_LENGTH_MAX = 40;

    explicit CameraBaseState(SceneCameraManager& manager) : manager(manager) {}

    // --- What differs between the views, for those who have to know ---
    virtual bool IsPlan() const { return false; }     // the home lies flat
    virtual bool IsEditing() const { return false; }  // things are moved, steps undone, panels made room for
    virtual bool IsWalk() const { return false; }     // things are only looked at
    virtual bool IsTour() const { return false; }     // people look on from where it has brought them
    virtual bool IsPicture() const { return false; }  // of the home, in place of it
    virtual CameraButtonAction Button() const { return CameraButtonAction::ThreeDimensions; }

    // --- Its life ---
    virtual void AwakeCamera() {}                // once, when the manager is created
    virtual void StartCamera() = 0;              // becomes current
    virtual void UpdateCamera() {}               // every frame: reads what hands do
    virtual void LateUpdateCamera() {}           // after all others in the frame: moves the camera
    virtual void EndCamera() = 0;                // is current no more
    virtual void CancelInputCamera() {}          // forgets a gesture under way
    virtual void EndSmoothTransition() {}        // the camera has arrived in this mode
    virtual void Restart() {}                    // puts the home in the middle again
    virtual void CheckMaterialTransparency() {}  // fades the walls that stand in the way, if the view does so
    virtual void Zoom(float zoom);               // nearer when positive
    // Fingers around this place of the screen, or the wheel there, have spread by that share.
    virtual void Pinch(engine::Vector2 place, float spread);
    virtual void NotifyZoomValueHasChanged() {}  // others have moved the camera
    virtual CameraView OfWholeHome() const;      // as large as it can be, from the same side
    virtual void StepBack(float) {}              // so many times as far from what it looks at
    // This view, made for one free part of the screen, as another part needs it.
    virtual CameraView Beside(const CameraView& view, const engine::Rect& /*before*/,
                              const engine::Rect& /*now*/, float /*widening*/) const {
        return view;
    }
    // The pose that the mode begins with.
    virtual CameraPositionAndRotation GetTransform() const = 0;
    virtual void SetTransform(CameraPositionAndRotation newTransform) = 0;
    virtual void SetCameraFocalLength(float focalLength);

    // For homes to fit from side to side on a screen that is higher than wide: how much more a plan shows,
    // and how much farther away other views stand.
    static float Widening();
    static float Receding();
    static Range Widened(Range range) { return {range.min, range.max * Widening()}; }
    static Range Receded(Range range) { return {range.min, range.max * Receding()}; }

    // Lens and sensor decide what is seen; on begins with the medium lens.
    void ActiveCameraPhysicalProperties(bool state);
    void SetFarClipPlane();

    CameraView Now() const;
    void Take(const CameraView& view);
    void ShowWholeHome() { Take(OfWholeHome()); }

    // --- What the main lens shows, whichever one the camera has at the moment ---
    static engine::Matrix4 MainLens();
    static float SeenHeight();  // in metres, from top to bottom, a metre ahead

protected:
    SceneCameraManager& manager;

    static engine::Camera& MainCamera();
    static engine::Bounds Home();  // its walls
    // As far as usual along each axis, or as the home reaches. Who is farther away already may stay there.
    static engine::Vector3 Slid(engine::Vector3 from, engine::Vector3 way, const std::array<Range, 3>& usual,
                                const engine::Bounds& home);
};

}  // namespace app
