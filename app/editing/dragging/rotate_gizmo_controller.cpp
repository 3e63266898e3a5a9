/*
 * Keeps a ring, a knob and an angle label placed around one object and tells how near the pointer
 * is to them. Make builds the parts hidden, ShowAround binds an object, and Follow then runs after
 * each frame: it measures the object until it has bounds, derives scale and radius, and places the
 * parts. The ring's radius in the world is radius times scale, so both must be up to date before
 * RingPoint is used. The pointer queries read what the last Follow left behind.
 */
#include "app/editing/dragging/rotate_gizmo_controller.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/editing/dragging/round_drawing.h"
#include "app/home/plan/screen_scale.h"
#include "app/home/rooms/build_measures.h"
#include "app/placement/object_shape.h"
#include "app/ui/pointer/input_utils.h"

namespace app {

using engine::Camera;
using engine::Color;
using engine::Quaternion;
using engine::SceneObject;
using engine::Shared;
using engine::Vector2;
using engine::Vector3;

static constexpr float ABOVE_FLOOR = 0.02f, ABOVE_WALLS = 0.6f;  // in metres; the latter in the plan
static constexpr int OVER_EVERYTHING = 4000;                     // draw order
// In interface units.
static constexpr float MARGIN = 18, SMALLEST = 48;
static constexpr float LARGEST = 0.4f;  // share of the screen's shorter side
static constexpr float LINE = 1.5f, HALO = 3;
static constexpr float KNOB = 15;
static constexpr float FRONT = 180;  // degrees: furniture turns its back to where its object looks

static Color StyleColor() {
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    return style ? Color(style->activeSceneColor) : Color();
}

// A white button with two arrows in a circle.
static Shared<engine::Mesh> DrawKnob() {
    const Color color = StyleColor();
    RoundDrawing drawing(RoundDrawing::Plane::Screen);
    // The white disc covers the coloured one except for a rim two units wide, from 14.5 to 16.5.
    drawing.AddDisc(KNOB + 1.5f, color);
    drawing.AddDisc(KNOB - 0.5f, Color::White());
    constexpr float ARROW = 6.5f, HEAD = 3.6f;
    // The arcs run from 20 to 135 and from 200 to 315 degrees, which leaves gaps of 65 degrees for
    // the heads.
    for (const float from : {20.0f, 200.0f}) {
        const float to = from + 115;
        drawing.AddArc(ARROW - 1, ARROW + 1, color, from, to);
        const Vector2 out{std::sin(to * engine::RADIANS), std::cos(to * engine::RADIANS)};
        // A quarter turn clockwise from the outward direction, so the head points the way the arc
        // runs.
        const Vector2 onwards{out.y, -out.x};
        drawing.AddTriangle(out * (ARROW + HEAD), out * ARROW + onwards * (HEAD * 1.5f), out * (ARROW - HEAD),
                            color);
    }
    return drawing.Finish();
}

static engine::MeshRenderer& MakeSurface(const char* name, SceneObject& parent, int order) {
    SceneObject& object = engine::Scene::Create(name, &parent);
    object.SetLayer(parent.Layer());
    auto material = Shared<engine::Material>::Make("Unlit/Color");
    material->SetBlendMode(engine::BlendMode::Fade);
    // The ring gets 4000 and the knob 4001, so the knob covers the ring where they meet.
    material->SetDrawOrder(OVER_EVERYTHING + order);
    auto& surface = object.Add<engine::MeshRenderer>(nullptr, std::move(material));
    surface.SetCastsShadows(engine::ShadowCasting::Off);
    return surface;
}

RotateGizmoController& RotateGizmoController::Make(SceneObject& parent) {
    SceneObject& object = engine::Scene::Create("RotateGizmo", &parent);
    object.SetLayer(engine::Layers::Index("Gizmo"));
    auto& gizmo = object.Add<RotateGizmoController>();
    gizmo.ring = MakeSurface("Ring", object, 0);
    gizmo.knob = MakeSurface("Knob", object, 1);
    gizmo.knob->SetMesh(DrawKnob());
    gizmo.angle = MeasureLabel::Make(object);
    gizmo.Hide();
    return gizmo;
}

void RotateGizmoController::ShowAround(ObjectEntity& newObject) {
    object = newObject;
    // Empty bounds make the next Follow measure again; otherwise the former object's size would
    // stay. This has to precede SetTurning, which calls Follow at once.
    shape = {};
    Owner().SetActive(true);
    SetTurning(false);
}

// The object's model may still be on its way.
void RotateGizmoController::Measure() {
    shape = OwnBounds(*object);
    // Reset before the early return, so an object without bounds gets the smallest ring: 0 + 18 is
    // raised to 48.
    reach = 0;
    if (shape.IsEmpty()) return;
    for (const float x : {shape.min.x, shape.max.x}) {
        // The farthest corner counts, as its distance stays the same however the object is turned.
        // A footprint of 2 by 1 metres around the origin gives about 1.12.
        for (const float z : {shape.min.z, shape.max.z}) reach = std::max(reach, Vector2{x, z}.Length());
    }
}

void RotateGizmoController::SetTurning(bool turning) {
    isTurning = turning;
    // A wanted radius is at least 48, so 0 always exceeds the threshold in Follow and the ring is
    // redrawn with or without its degree marks.
    radius = 0;  // to be drawn anew
    Follow();
}

// --- Its place and size ---

void RotateGizmoController::Follow() {
    const Camera* camera = Camera::Main();
    if (!camera || !object) return;
    if (shape.IsEmpty()) Measure();
    const bool isPlan = camera->IsOrthographic();
    Vector3 middle = object->Pose().Position();
    middle.y = isPlan ? BuildMeasures::buildHeight + ABOVE_WALLS : middle.y + ABOVE_FLOOR;
    Pose().SetPosition(middle);

    scale = MetresPerUnit(*camera, middle);
    const Vector2 screen = camera->PixelSize();
    // A reach of 1 metre at 0.01 metres a unit gives 118, within the limit of 240 for a shorter
    // side of 600. On a side of 100 the share would be 40, below SMALLEST; the inner max keeps the
    // bounds in order, which std::clamp requires.
    const float wanted = std::clamp(reach / scale + MARGIN, SMALLEST,
                                    std::max(SMALLEST, std::min(screen.x, screen.y) * LARGEST));
    // Small changes don't rebuild the mesh. The old radius then stays, so it still matches what is
    // drawn.
    if (std::fabs(wanted - radius) > 0.5f) {
        radius = wanted;
        DrawRing();
    }
    ring->Pose().SetLocalScale(Vector3::One() * scale);

    // While turning, knobAt and below are held, so the knob goes round with the object's yaw.
    if (!isTurning) HangKnob(*camera);
    const float yaw = object->Pose().EulerAngles().y;
    knob->Pose().SetPosition(RingPoint(yaw + knobAt) - camera->Pose().Up() * (below * scale));
    knob->Pose().SetRotation(camera->Pose().Rotation());
    knob->Pose().SetLocalScale(Vector3::One() * scale);
    angle->Owner().SetActive(isTurning && isPlan);
    angle->Pose().SetPosition(middle);  // the hand is at the ring
    // The label counts against the yaw: 90 shows as 270. Rounding comes before the remainder, so a
    // yaw of 0.3 gives 360 and then 0, never 360.
    angle->SetText(std::to_string(engine::RoundToInt(360 - yaw) % 360) + "°");
}

static Vector2 OnScreen(const Camera& camera, Vector3 point) {
    const Vector3 place = camera.WorldToScreen(point);
    return {place.x, place.y};
}

void RotateGizmoController::HangKnob(const Camera& camera) {
    const float yaw = object->Pose().EulerAngles().y;
    knobAt = FRONT;
    below = 0;
    if (camera.IsOrthographic() || shape.IsEmpty()) return;
    const Vector3 toCamera = camera.Pose().Position() - Pose().Position();
    // The yaw is taken off here because RingPoint gets it added again: camera at 30, yaw 90,
    // knobAt is -60 and the knob stands at 30.
    knobAt = std::atan2(toCamera.x, toCamera.z) * engine::DEGREES - yaw;
    float lowest = engine::INFINITE;
    for (const float x : {shape.min.x, shape.max.x}) {
        for (const float y : {shape.min.y, shape.max.y}) {
            for (const float z : {shape.min.z, shape.max.z})
                lowest = std::min(lowest, OnScreen(camera, object->Pose().ToWorld({x, y, z})).y);
        }
    }
    // The lower of two heights wins. With the lowest corner at 300 and the middle at 340 these are
    // 285 and 292; a ring point at 310 then gives 25 for below. A ring point that is already lower
    // stays put, as below can't be negative.
    const float wanted = std::min(lowest - KNOB, OnScreen(camera, Pose().Position()).y - SMALLEST);
    below = std::max(OnScreen(camera, RingPoint(yaw + knobAt)).y - wanted, 0.0f);
}

void RotateGizmoController::DrawRing() {
    const Color color = StyleColor();
    RoundDrawing drawing(RoundDrawing::Plane::Floor);
    drawing.AddArc(radius - HALO, radius + HALO, Color::White().WithAlpha(0.85f));
    drawing.AddArc(radius - LINE, radius + LINE, color);
    for (int degrees = 0; isTurning && degrees < 360; degrees += 15) {
        // Degrees shrink as the radius grows, so a mark stays about 1.6 units wide: half is 0.5
        // degrees at radius 90.
        const float length = degrees % 90 == 0 ? 9.0f : 5.0f, half = 45 / radius;  // of the mark's width
        const auto at = static_cast<float>(degrees);
        drawing.AddArc(radius - HALO - length, radius - HALO - 1, color, at - half, at + half);
    }
    ring->SetMesh(drawing.Finish());
}

Vector3 RotateGizmoController::RingPoint(float direction) const {
    return Pose().Position() + Quaternion::Euler(0, direction, 0) * Vector3::Forward() * (radius * scale);
}

float RotateGizmoController::OuterRadius() const {
    return Owner().IsActive() ? (radius + KNOB) * scale : 0;
}

// --- Hands ---

std::optional<float> RotateGizmoController::DirectionTo(Vector2 pointer) const {
    const engine::Ray ray = Camera::Main()->ScreenPointToRay(pointer);
    float distance = 0;
    if (!engine::Plane::Through(Pose().Position(), Vector3::Up()).Raycast(ray, distance)) return {};
    const Vector3 way = ray.At(distance) - Pose().Position();
    // With x first, 0 lies along z and 90 along x, the same count as in RingPoint.
    return std::atan2(way.x, way.z) * engine::DEGREES;
}

float RotateGizmoController::DistanceTo(Vector2 pointer) const {
    constexpr float STEP = 3;  // degrees
    if (!Owner().IsActive() || !DirectionTo(pointer)) return engine::INFINITE;
    const auto to = [&](Vector3 point) {
        return Vector2::Distance(OnScreen(*Camera::Main(), point), pointer);
    };
    float least = to(knob->Pose().Position());
    // The ring is sampled at 120 points. The knob is measured apart, since it may hang below the
    // ring.
    for (float direction = 0; direction < 360; direction += STEP)
        least = std::min(least, to(RingPoint(direction)));
    return least;
}

bool RotateGizmoController::IsKnobAt(Vector2 pointer, float reach) const {
    const Vector2 middle = OnScreen(*Camera::Main(), knob->Pose().Position());
    // The parameter hides the field of the same name. It can only widen the knob's own 15 units.
    return Owner().IsActive() && Vector2::Distance(middle, pointer) < std::max(KNOB, reach);
}

}  // namespace app
