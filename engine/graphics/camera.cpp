/*
 * Turns a camera's settings into the description that the display draws from, and converts points
 * between screen and world. Setters store a value and mark CONTENT as changed; Tell() then sends
 * the whole description. Drawing and conversions share Projection(), which gets its shape from
 * Aspect(), so converted points match the picture. Enabled cameras stand in one list, which gives
 * the main one and those to tell when the screen changes.
 */
#include "engine/graphics/camera.h"

#include <algorithm>

#include "engine/graphics/draw_commands.h"
#include "engine/graphics/graphics.h"

namespace engine {
namespace {

std::vector<Camera*>& Active() {
    static auto& active = *new std::vector<Camera*>;
    return active;
}

}  // namespace

// Cameras stand in the order they were enabled: with A before B, disabling and enabling A again
// makes B the main one.
Camera* Camera::Main() {
    return Active().empty() ? nullptr : Active().front();
}

void Camera::OnEnabled() {
    Active().push_back(this);
    DrawnComponent::OnEnabled();
}

void Camera::OnDisabled() {
    std::erase(Active(), this);
    DrawnComponent::OnDisabled();
}

void Camera::ScreenChanged() {
    for (Camera* camera : Active()) camera->Change(CONTENT);
}

// Unlike Set(), this reports a change even for an equal value, as dropping an explicit projection
// changes the picture too.
void Camera::LensChanged() {
    explicitProjection.reset();
    Change(CONTENT);
}

void Camera::SetOrthographic(bool parallel) {
    orthographic = parallel;
    LensChanged();
}

void Camera::SetOrthographicSize(float halfHeight) {
    orthographicSize = halfHeight;
    LensChanged();
}

void Camera::SetFieldOfView(float degrees) {
    fieldOfView = degrees;
    // The inverse of AngleOf(), so a physical camera gets this angle too: 60 degrees on a sensor
    // held 24 high give 12 / tan 30, about 20.8 mm.
    focalLength = SensorHeight() / 2 / std::tan(degrees * RADIANS / 2);
    LensChanged();
}

void Camera::SetPhysical(bool withLens) {
    // Has to be read before `physical` changes: when the lens is taken off, the angle it gave
    // stays.
    fieldOfView = FieldOfView();
    physical = withLens;
    LensChanged();
}

void Camera::SetFocalLength(float millimetres) {
    focalLength = millimetres;
    LensChanged();
}

void Camera::SetSensor(Vector2 millimetres) {
    sensor = millimetres;
    LensChanged();
}

float Camera::SensorHeight() const {
    // For a sensor of 36 by 24, aspect 1.5 gives 16, raised to 24; 0.75 gives 32; 0.5 gives 48,
    // cut to 36. The max keeps clamp's bounds in order for a sensor higher than wide.
    return std::clamp(sensor.y / Aspect(), sensor.y, std::max(sensor.x, sensor.y));
}

float Camera::AngleOf(float otherLens) const {
    return 2 * std::atan(SensorHeight() / 2 / otherLens) * DEGREES;
}

void Camera::SetClipping(float newNear, float newFar) {
    near = newNear;
    far = newFar;
    LensChanged();
}

Matrix4 Camera::Projection() const {
    if (lensShift == Vector2() || capturedAspect > 0) return UnshiftedProjection();
    Matrix4 shift;
    // The range from -1 to 1 is two wide, hence the 2: a shift of 0.25 moves the picture by 0.5, a
    // quarter of its width. An explicit projection is shifted as well.
    shift.m[12] = 2 * lensShift.x;
    shift.m[13] = 2 * lensShift.y;
    return shift * UnshiftedProjection();
}

Matrix4 Camera::UnshiftedProjection() const {
    if (explicitProjection) return *explicitProjection;
    return orthographic ? Matrix4::Orthographic(orthographicSize, Aspect(), near, far)
                        : Matrix4::Perspective(FieldOfView(), Aspect(), near, far);
}

void Camera::SetProjection(const Matrix4& explicitOne) {
    Set(explicitProjection, explicitOne, CONTENT);
}

void Camera::ResetProjection() {
    LensChanged();
}

float Camera::Aspect() const {
    if (capturedAspect > 0) return capturedAspect;
    const Vector2 size = PixelSize();
    return size.x > 0 && size.y > 0 ? size.x / size.y : 1;
}

void Camera::SetLayers(LayerMask mask) {
    Set(layers, mask, CONTENT);
}

void Camera::SetBackground(std::optional<Color> color) {
    Set(background, color, CONTENT);
}

void Camera::SetViewport(Rect shares) {
    Set(viewport, shares, CONTENT);
}

void Camera::SetOrder(int newOrder) {
    Set(order, newOrder, CONTENT);
}

Rect Camera::PixelArea() const {
    const Vector2 whole = Host::Current().display.Shape().size;
    return {viewport.x * whole.x, viewport.y * whole.y, viewport.width * whole.x, viewport.height * whole.y};
}

Vector2 Camera::PixelSize() const {
    return PixelArea().Size();
}

Ray Camera::ScreenPointToRay(Vector2 point) const {
    const Vector3 from = ScreenToWorld(point, near);
    return {from, (ScreenToWorld(point, far) - from).Normalized()};
}

// The projection may be any, so the point is found between the ends of its line of sight.
Vector3 Camera::ScreenToWorld(Vector2 point, float depth) const {
    const Rect area = PixelArea();
    const float x = (point.x - area.x) / area.width * 2 - 1, y = (point.y - area.y) / area.height * 2 - 1;
    const Matrix4 back = Projection().Inverse();
    const Vector3 first = back.Project({x, y, -1}), last = back.Project({x, y, 1});
    // The line of sight is straight in the camera's space, so z tells the share of the way:
    // between ends at 0 and 10, a depth of 4 lies 0.4 along.
    const Vector3 seen = first + (last - first) * ((depth - first.z) / (last.z - first.z));
    return Pose().Position() + Pose().Rotation() * seen;
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
    const Vector3 seen = Pose().Rotation().Inverse() * (point - Pose().Position());
    const Vector3 flat = Projection().Project(seen);
    const Rect area = PixelArea();
    return {area.x + (flat.x + 1) / 2 * area.width, area.y + (flat.y + 1) / 2 * area.height, seen.z};
}

std::array<Plane, 6> Camera::FrustumPlanes() const {
    const Matrix4 view = Matrix4::Pose(Pose().Position(), Pose().Rotation(), Vector3::One()).Inverse();
    // Without `engine::` the name would mean this method, which hides the free function.
    return engine::FrustumPlanes(Projection() * view);
}

bool Camera::Sees(const Bounds& box) const {
    return IsInside(FrustumPlanes(), box);
}

Picture Camera::Capture(int width, int height) {
    // Describe() reads this through Aspect() and Projection(). It must be 0 again afterwards, or
    // the screen's picture would keep this shape and lose its lens shift.
    capturedAspect = static_cast<float>(width) / height;
    draw::Camera seen = Describe();
    capturedAspect = 0;
    seen.viewport = {0, 0, 1, 1};
    CommandBuffer camera;
    draw::Put(camera, draw::Place{Number(), Placement()});
    draw::Put(camera, seen);
    return Graphics::Capture(camera, width, height);
}

// A camera doesn't grow with its object.
Matrix4 Camera::Placement() const {
    return Matrix4::Pose(Pose().Position(), Pose().Rotation(), Vector3::One());
}

void Camera::Tell(CommandBuffer& changes, uint32_t parts) {
    DrawnComponent::Tell(changes, parts);
    if (parts & CONTENT) draw::Put(changes, Describe());
}

draw::Camera Camera::Describe() const {
    return {.number = Number(),
            .projection = Projection(),
            .orthographic = orthographic,
            .near = near,
            .far = far,
            .layers = layers,
            .showsSky = !background,
            .background = background.value_or(Color::Black()),
            .viewport = viewport,
            .order = order};
}

std::array<Plane, 6> FrustumPlanes(const Matrix4& projectionTimesView) {
    const auto& m = projectionTimesView.m;
    std::array<Plane, 6> planes;
    // A point is inside where -w <= x <= w, and likewise for y and z, so each plane is the
    // matrix's fourth row plus or minus one of the others. For i = 3, axis 1 and side -1 give w -
    // y >= 0, the top. Dividing by the length makes distances true ones.
    for (int i = 0; i < 6; ++i) {
        const int axis = i / 2;
        const float side = i % 2 == 0 ? 1.0f : -1.0f;
        const Vector3 normal{m[3] + side * m[axis], m[7] + side * m[4 + axis], m[11] + side * m[8 + axis]};
        const float length = normal.Length();
        planes[i] = {normal / length, (m[15] + side * m[12 + axis]) / length};
    }
    return planes;
}

// Tests only the corner farthest along each inward normal: if that is behind the plane, so is the
// whole box. For a normal of (1, 0, 0) it lies at max.x. Touching counts as inside.
bool IsInside(const std::array<Plane, 6>& frustum, const Bounds& box) {
    return std::all_of(frustum.begin(), frustum.end(), [&](const Plane& plane) {
        const Vector3 innermost{plane.normal.x > 0 ? box.max.x : box.min.x,
                                plane.normal.y > 0 ? box.max.y : box.min.y,
                                plane.normal.z > 0 ? box.max.z : box.min.z};
        return plane.SignedDistance(innermost) >= 0;
    });
}

}  // namespace engine
