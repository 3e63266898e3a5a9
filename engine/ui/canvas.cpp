/*
 * Makes interface roots, flat on the screen or standing in the scene, and converts points between
 * canvas and screen. While enabled, a canvas is entered with Interface, which sorts the canvases
 * again on a new order. In the scene, ToScreen(), FromScreen() and Tell() all rest on
 * Projection(); on the screen, points pass unchanged.
 */
#include "engine/ui/canvas.h"

#include "engine/ui/interface.h"

namespace engine {

SceneObject& Canvas::Make(std::string name, int order) {
    SceneObject& object = Scene::Create(std::move(name));
    object.Add<RectTransform>();
    object.Add<Canvas>().SetOrder(order);
    return object;
}

SceneObject& Canvas::MakeInScene(std::string name, Vector2 size, float unit) {
    SceneObject& object = Scene::Create(std::move(name));
    object.Add<RectTransform>().SetSize(size);
    Canvas canvas;
    canvas.inScene = true;
    canvas.unit = unit;
    object.Add<Canvas>(canvas);
    return object;
}

void Canvas::SetOrder(int newOrder) {
    order = newOrder;
    Interface::SortCanvases();
}

void Canvas::OnEnabled() {
    ElementPart::OnEnabled();
    Interface::Enter(*this);
}

void Canvas::OnDisabled() {
    Interface::Leave(*this);
    ElementPart::OnDisabled();
}

std::optional<Matrix4> Canvas::Projection() const {
    const Camera* camera = Camera::Main();
    if (!camera) return {};
    const RectTransform& element = Element();
    const Vector2 middle = element.Pivot() * element.Size();
    // Puts the pivot at the object's origin and turns units into metres. With a size of 400 by
    // 200, a pivot of 0.5 and a unit of 0.01, point (300, 100) lies 1 metre from it along x.
    const Matrix4 units = Matrix4::Pose({-middle.x * unit, -middle.y * unit, 0}, {}, {unit, unit, unit});
    const Matrix4 view =
        Matrix4::Pose(camera->Pose().Position(), camera->Pose().Rotation(), Vector3::One()).Inverse();

    const Vector2 screen = Host::Current().display.Shape().size;
    const Rect part = camera->Viewport();
    const Vector2 half = part.Size() * screen / 2;
    Matrix4 toScreen;
    // Maps -1 to 1 onto the camera's part of the screen: at full width on a screen 1920 wide, x =
    // -1 gives 0 and x = 1 gives 1920.
    toScreen.m = {
        half.x, 0, 0, 0, 0, half.y, 0, 0, 0, 0, 1, 0, part.x * screen.x + half.x, part.y * screen.y + half.y,
        0,      1};
    const Matrix4 projection = toScreen * camera->Projection() * view * Pose().World() * units;
    // The w of the pivot alone decides whether the canvas counts as in front of the camera.
    const float depth = projection.m[3] * middle.x + projection.m[7] * middle.y + projection.m[15];
    if (depth <= 0) return {};
    return projection;
}

Vector2 Canvas::ToScreen(Vector2 point) const {
    if (!inScene) return point;
    const auto projection = Projection();
    if (!projection) return {-INFINITE, -INFINITE};
    const Vector3 place = projection->Project({point.x, point.y, 0});
    return {place.x, place.y};
}

std::optional<Vector2> Canvas::FromScreen(Vector2 point) const {
    if (!inScene) return point;
    auto plane = Projection();
    if (!plane) return {};
    // Without depth it leads from plane to plane, and back unless the canvas is seen from its edge.
    for (const int depth : {2, 6, 8, 9, 11, 14}) plane->m[depth] = 0;
    // Keeps the matrix invertible now that its depth row and column are empty.
    plane->m[10] = 1;
    const Matrix4 back = plane->Inverse();
    if (back == Matrix4{{}}) return {};
    const Vector3 place = back.Project({point.x, point.y, 0});
    return Vector2{place.x, place.y};
}

void Canvas::Tell(Telling telling) {
    CommandBuffer& changes = telling.Begin(InterfaceCommand::Canvas);
    changes.Put(inScene);
    if (!inScene) return;
    shownProjection = Projection();
    // Told first, since the 16 numbers follow only when there is a projection.
    changes.Put(shownProjection.has_value());
    if (!shownProjection) return;
    for (const float number : shownProjection->m) changes.Put(number);
}

}  // namespace engine
