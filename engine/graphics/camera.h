// Looks along its object's forward direction. Points on the screen are in interface units from the lower
// left.
#pragma once

#include <array>
#include <optional>

#include "engine/graphics/drawn_component.h"
#include "engine/graphics/texture.h"
#include "engine/host.h"

namespace engine {

namespace draw {
struct Camera;
}

class Camera final : public DrawnComponent {
public:
    // The first active one that draws to the screen, or null.
    static Camera* Main();

    // While it doesn't draw it stays the main camera, and its last picture stands.
    void SetDrawing(bool draws) { SetShown(draws && IsActive()); }

    // --- Projection. Setting any of these ends an explicit one. ---
    bool IsOrthographic() const { return orthographic; }
    void SetOrthographic(bool parallel);
    float OrthographicSize() const { return orthographicSize; }  // half the height of what is seen, in metres
    void SetOrthographicSize(float halfHeight);
    float FieldOfView() const {
        return physical ? AngleOf(focalLength) : fieldOfView;
    }  // vertical, in degrees
    void SetFieldOfView(float degrees);
    // A physical camera gets its field of view from its lens and its sensor, in millimetres. The higher a
    // picture is, the more upright people hold the sensor.
    bool IsPhysical() const { return physical; }
    void SetPhysical(bool withLens);
    float FocalLength() const { return focalLength; }
    void SetFocalLength(float millimetres);
    Vector2 Sensor() const { return sensor; }
    void SetSensor(Vector2 millimetres);
    float SensorHeight() const;            // as it is held
    float AngleOf(float otherLens) const;  // the field of view that it would give
    // Where on the screen it looks straight at, from the middle, in shares of the picture's size. What it
    // captures isn't moved.
    Vector2 LensShift() const { return lensShift; }
    void SetLensShift(Vector2 shares) { Set(lensShift, shares, CONTENT); }
    float Near() const { return near; }
    float Far() const { return far; }
    void SetClipping(float newNear, float newFar);

    Matrix4 Projection() const;
    void SetProjection(const Matrix4& explicitOne);
    void ResetProjection();  // the ordinary settings count again
    float Aspect() const;

    // --- What it draws, and where ---
    LayerMask Layers() const { return layers; }
    void SetLayers(LayerMask mask);
    // The colour behind everything; none: the sky.
    std::optional<Color> Background() const { return background; }
    void SetBackground(std::optional<Color> color);
    // Shares of the screen, 0 to 1.
    Rect Viewport() const { return viewport; }
    void SetViewport(Rect shares);
    int Order() const { return order; }  // those with a higher one draw over the others
    void SetOrder(int newOrder);

    // --- Between screen and world ---
    Vector2 PixelSize() const;  // of its part of the screen, in interface units
    Ray ScreenPointToRay(Vector2 point) const;
    Vector3 ScreenToWorld(Vector2 point, float depth) const;  // `depth` metres ahead of the camera
    Vector3 WorldToScreen(Vector3 point) const;  // z: metres ahead of the camera; behind it negative
    // Left, right, bottom, top, near and far, facing inward.
    std::array<Plane, 6> FrustumPlanes() const;
    bool Sees(const Bounds& box) const;  // inside the frustum or crossing it

    // What it sees at this moment, read back at once. Also when it is disabled, or its object inactive.
    Picture Capture(int width, int height);

    void OnEnabled() override;
    void OnDisabled() override;

    // For Graphics: the shape of the picture follows the screen's.
    static void ScreenChanged();

private:
    void Tell(CommandBuffer& changes, uint32_t parts) override;
    Matrix4 Placement() const override;
    draw::Camera Describe() const;
    void LensChanged();
    Matrix4 UnshiftedProjection() const;
    Rect PixelArea() const;

    bool orthographic = false, physical = false;
    float orthographicSize = 5, fieldOfView = 60, focalLength = 20, near = 0.3f, far = 1000;
    Vector2 sensor{36, 24}, lensShift;
    std::optional<Matrix4> explicitProjection;
    LayerMask layers = ALL_LAYERS;
    std::optional<Color> background;
    Rect viewport{0, 0, 1, 1};
    int order = 0;
    float capturedAspect = 0;  // of the picture that is being captured
};

// The planes that enclose what a projection times a view sees, in the order of Camera::FrustumPlanes().
std::array<Plane, 6> FrustumPlanes(const Matrix4& projectionTimesView);
bool IsInside(const std::array<Plane, 6>& frustum, const Bounds& box);

}  // namespace engine
