/*
 * Keeps two points on the plan in metres and draws them as marks of constant size on the screen.
 * After each frame the points are projected again, and Follow tells a derived ruler when the marks
 * have moved. A press goes to the nearer handle through TakesPress, Drag then moves its point, and
 * CancelDrag puts it back. The ruler places itself once, when the plan has come to rest in view.
 */
#include "app/editing/plans/drag_and_drop.h"

#include <algorithm>

#include "app/ui/free_view.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/cameras/scene_camera_manager.h"

namespace app {

using namespace engine::build;
using engine::Theme;
using engine::Vector2;
using engine::Vector3;

// In interface units.
static constexpr float REACH = 28;    // of a handle, for fingers
static constexpr float RADIUS = 14;   // that one sees
static constexpr float LENGTH = 140;  // of a new line, which is a metre or more

static const engine::Camera& Camera() {
    return *SceneCameraManager::mainCamera->Get<engine::Camera>();
}

// The height is dropped, so distances between such points are measured flat on the plan.
static Vector3 OnPlan(Vector2 screenPoint) {
    const Vector3 place = Camera().ScreenToWorld(screenPoint, 1);
    return {place.x, 0, place.z};
}

Vector2 DragAndDrop::Handle::OnScreen() const {
    const Vector3 point = Camera().WorldToScreen(position);
    return {point.x, point.y};
}

float DragAndDrop::Distance() const {
    return Vector3::Distance(handles[0].position, handles[1].position);
}

// --- What one sees ---

// The middle of a handle is free, so that it can be laid exactly on a line of the drawing.
void DragAndDrop::OnCreated() {
    const Theme& theme = Theme::Current();
    Piece all = Element(Owner(), "Ruler").Stretch().Hidden();
    marks = all;
    Piece stroke = Element(all, "Line").Pin(engine::Align::BottomLeft).Height(3).Box(theme.scene);
    stroke.Rect().SetPivot({0, 0.5f});
    line = stroke.Rect();
    for (Handle& handle : handles) {
        Piece ring = Element(all, "Handle").Pin(engine::Align::BottomLeft).Size(RADIUS * 2, RADIUS * 2);
        ring.Rect().SetPivot({0.5f, 0.5f});
        ring.Box(theme.white.WithAlpha(0.4f), {RADIUS, 3, theme.scene});
        Element(ring, "Middle").Size(4, 4).Box(theme.scene, {2});
        handle.mark = ring.Rect();
    }
    // Marks that caught the pointer would make a press count as one on the interface, and the
    // scene pointer does not offer those to its users. Inactive ones are included because the
    // ruler is still hidden here. What a derived class adds later has to decide for itself.
    for (engine::Image* shape : marks->GetAllBelow<engine::Image>(engine::Inactive::Include))
        shape->SetCatchesPointer(false);
}

void DragAndDrop::OnAfterFrame() {
    // Not on the way to the plan, nor before all of it is in view.
    const Vector3 middle = OnPlan(FreeView::OnScreen().Center());
    // The view is at rest when its middle is the same in two frames running. The exchange comes
    // last in the condition that guards it, so the middle is remembered only while the camera is
    // orthographic.
    if (!isPlaced && Camera().IsOrthographic() && std::exchange(lastMiddle, middle) == middle) Place(middle);
    // In perspective the marks are hidden but their points are kept, so the ruler comes back in
    // the same place.
    marks->SetActive(isPlaced && Camera().IsOrthographic());
    if (!marks->IsActiveSelf()) return;
    const Vector2 from = handles[0].OnScreen(), to = handles[1].OnScreen(), way = to - from;
    if (from == handles[0].mark->AnchoredPosition() && to == handles[1].mark->AnchoredPosition()) return;
    handles[0].mark->SetAnchoredPosition(from);
    handles[1].mark->SetAnchoredPosition(to);
    // The line starts at the edge of the first ring and ends at that of the second: with 140 units
    // between the centres it is 112 long. Rings that overlap leave a width of zero instead of a
    // negative one.
    line->SetAnchoredPosition(from + way.Normalized() * RADIUS);
    line->SetWidth(std::max(way.Length() - 2 * RADIUS, 0.0f));
    line->SetRotation(std::atan2(way.y, way.x) * engine::DEGREES);
    Follow();
}

void DragAndDrop::Place(Vector3 middle) {
    isPlaced = true;
    // At 100 units to the metre a new line is 1.4 m long; at 200 it would be 0.7 m, and becomes 1
    // m.
    const float length = Vector3::Distance(OnPlan({}), OnPlan({LENGTH, 0}));
    handles[0].position = Snapped(middle);
    handles[1].position = Snapped(middle - Vector3::Right() * std::max(length, 1.0f));
}

// --- Dragging ---

bool DragAndDrop::TakesPress() {
    if (!IsActive() || !marks->IsActiveSelf()) return false;
    const Vector2 finger = InputUtils::position();
    const auto distance = [finger](const Handle& one) { return Vector2::Distance(one.OnScreen(), finger); };
    held = distance(handles[0]) < distance(handles[1]) ? &handles[0] : &handles[1];
    before = held->position;
    // Keeping the offset from the handle to the finger stops the handle from jumping under the
    // finger when the drag starts.
    grip = OnPlan(finger) - before;
    return distance(*held) < REACH;
}

void DragAndDrop::Drag() {
    held->position = Snapped(OnPlan(InputUtils::position()) - grip);
}

Vector3 DragAndDrop::Snapped(Vector3 place) const {
    if (!snapMovement) return place;
    // With 50 steps to the metre, 1.234 becomes 61.7 steps, then 62, and so 1.24.
    return {std::nearbyint(place.x * snapStep) / snapStep, 0, std::nearbyint(place.z * snapStep) / snapStep};
}

void DragAndDrop::CancelDrag() {
    held->position = before;
}

}  // namespace app
