/*
 * Turns a pointer's place into a share of the range, and the value back into a share for the fill
 * and the handle. Pointer, host and code all go through SetValue, which rounds, clamps and reports
 * changes. ShareAt and HandleAt are each other's inverse along the track, and CircularSlider
 * replaces the two together to bend it into an arc.
 */
#include "engine/ui/slider.h"

#include <algorithm>
#include <cmath>

namespace engine {

void Slider::SetValue(float newValue) {
    // Steps count from min, and clamping comes after, so the ends can be reached between steps:
    // from 1 to 6 in steps of 3, 6 rounds to 7 and is held to 6.
    if (step > 0) newValue = min + Round((newValue - min) / step) * step;
    newValue = std::clamp(newValue, min, max);
    if (newValue == value) return;
    value = newValue;
    ShowValue();
    onChange.Raise(value);
}

Slider& Slider::SetRange(float newMin, float newMax) {
    min = newMin;
    max = std::max(newMin, newMax);
    SetValue(value);
    // The share depends on the range, so it is shown again even where the value stayed and
    // SetValue returned early.
    ShowValue();
    return *this;
}

Slider& Slider::SetStep(float newStep) {
    step = newStep;
    // The present value isn't rounded until the next SetValue, but TellKind passes on the step.
    Changed();
    return *this;
}

Slider& Slider::SetParts(Image* newFilled, RectTransform* newHandle) {
    filled = newFilled;
    handle = newHandle;
    ShowValue();
    return *this;
}

void Slider::ShowValue() {
    const float share = max > min ? (value - min) / (max - min) : 0;
    if (filled) filled->SetFill(share);
    // Both anchors at one point move the handle without stretching it.
    if (handle) handle->SetAnchors(HandleAt(share), HandleAt(share));
    Changed();
}

void Slider::OnEnabled() {
    Control::OnEnabled();
    ShowValue();
}

bool Slider::OnPointerDown(const Pointer& pointer) {
    Control::OnPointerDown(pointer);
    // Comes before onPressed, whose listeners thus find the new value.
    Follow(pointer);
    onPressed.Raise();
    return true;
}

bool Slider::OnPointerUp(const Pointer& pointer) {
    Control::OnPointerUp(pointer);
    onReleased.Raise();
    return true;
}

bool Slider::OnDrag(const Pointer& pointer) {
    Follow(pointer);
    return true;
}

void Slider::Follow(const Pointer& pointer) {
    SetValue(min + (max - min) * ShareAt(pointer.position));
}

// Along the track, within which the handle moves; the element itself may be larger, to be easily hit.
float Slider::ShareAt(Vector2 screenPoint) const {
    const RectTransform& track = handle ? *handle->Parent() : Element();
    const auto point = track.FromScreen(screenPoint);
    return point ? Clamp01(point->x / track.Size().x) : 0;
}

Vector2 Slider::HandleAt(float share) const {
    return {share, 0.5f};
}

Slider& Slider::SetWording(std::function<std::string(float)> newWording) {
    wording = std::move(newWording);
    Changed();
    return *this;
}

void Slider::TellKind(CommandBuffer& changes) {
    changes.Put(static_cast<uint32_t>(ControlKind::Slider));
    for (const float number : {value, min, max, step}) changes.Put(number);
    changes.Put(wording ? wording(value) : std::string());
}

CircularSlider& CircularSlider::SetArc(float newFrom, float newSweep) {
    from = newFrom;
    sweep = newSweep;
    ShowValue();
    return *this;
}

float CircularSlider::ShareAt(Vector2 screenPoint) const {
    const Vector2 way = Element().FromScreen(screenPoint).value_or(Vector2{}) - Element().Size() / 2;
    // With x before y the angle runs clockwise from the top. For an arc from 225 over 270 degrees,
    // the top gives -225, repeated to 135, which is half the sweep.
    const float angle = Repeat(std::atan2(way.x, way.y) * DEGREES - from, 360);
    if (angle <= sweep) return angle / sweep;
    // Beyond the arc the nearer end counts.
    return angle - sweep < 360 - angle ? 1.0f : 0.0f;
}

Vector2 CircularSlider::HandleAt(float share) const {
    const float angle = (from + sweep * share) * RADIANS;
    // A circle that touches the middles of the parent's sides: 90 degrees give (1, 0.5), the right
    // one.
    return {0.5f + std::sin(angle) / 2, 0.5f + std::cos(angle) / 2};
}

}  // namespace engine
