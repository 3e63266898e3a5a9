#include "app/editing/measures/measuring_line.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/core/texts/length.h"
#include "app/home/plan/screen_scale.h"
#include "app/home/rooms/build_measures.h"
#include "app/ui/free_view.h"

namespace app {

using engine::SceneObject;
using engine::Vector3;

static constexpr float ABOVE_WALLS = 0.5f;
static constexpr float LINE_WIDTH = 1.6f, TICK = 5, HANDLE = 20, APART = 15;  // in interface units
static constexpr float SIZE_TOLERANCE = 0.01f;                                // share of what it should be

static engine::LineRenderer& MakeLine(const char* name, SceneObject& parent, Vector3 end,
                                      engine::Color color) {
    SceneObject& object = engine::Scene::Create(name, &parent);
    object.SetLayer(parent.Layer());
    auto& line = object.Add<engine::LineRenderer>();
    line.SetInWorld(false);
    line.SetPoints({-end, end});
    line.SetColor(color);
    return line;
}

MeasuringLine& MeasuringLine::Make(SceneObject& parent, View view) {
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    const engine::Color color = style ? engine::Color(style->activeSceneColor) : engine::Color();
    SceneObject& object = engine::Scene::Create("Measure", &parent);
    object.SetLayer(engine::Layers::Index(view == View::Plan ? "TopView" : "OrbitView"));
    auto& measure = object.Add<MeasuringLine>();
    measure.view = view;
    measure.line = MakeLine("Line", object, {0.5f, 0, 0}, color);
    for (auto& tick : measure.ticks) tick = MakeLine("Tick", object, {TICK, 0, TICK}, color);
    measure.label = MeasureLabel::Make(object);
    measure.Hide();
    return measure;
}

void MeasuringLine::Measure(Vector3 from, Vector3 to) {
    Measure(from, to, Vector3::Distance(from, to));
}

void MeasuringLine::Measure(Vector3 from, Vector3 to, float metres) {
    if (view == View::Plan) from.y = to.y = BuildMeasures::buildHeight + ABOVE_WALLS;
    const Vector3 way = to - from;
    length = way.Length();
    // Its x axis runs along the line; ticks lie flat, those of an upright line stand.
    const Vector3 up = std::fabs(way.y) > length / 2 ? Vector3::Forward() : Vector3::Up();
    Pose().SetPosition((from + to) / 2);
    Pose().SetRotation(engine::Quaternion::LookRotation(Vector3::Cross(way, up), up));
    line->Pose().SetLocalScale({length, 1, 1});
    ticks[0]->Pose().SetLocalPosition({-length / 2, 0, 0});
    ticks[1]->Pose().SetLocalPosition({length / 2, 0, 0});
    label->SetText(InMetres(metres));
    Owner().SetActive(true);
    KeepSize();
    PlaceLabel();
}

// In the middle, but a little away from what is measured, where lines to other sides begin; or beyond the end
// of a line that is shorter than its label. Beside the handle if that is there, and on the screen if it can.
void MeasuringLine::PlaceLabel() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const Vector3 way = camera->Pose().Rotation().Inverse() * Pose().Right();  // as it is seen
    const float reach = std::fabs(way.x) * label->Size().x + std::fabs(way.y) * label->Size().y;
    const bool fits = length > (reach + APART + TICK) * scale;
    const float half = (reach / 2 + APART) * scale;
    const float nearest = reach / 2 * scale - length / 2;  // it just touches what is measured
    float place = fits ? std::max(0.0f, half - length / 2) : length / 2 + half;
    if (handle && handle->IsActive()) {
        const Vector3 there = Pose().ToLocal(handle->pose.Position());
        const float distance = (reach / 2 + HANDLE) * scale;
        const bool isCovered = std::fabs(there.z) < distance && std::fabs(there.x - place) < distance;
        if (isCovered) place = there.x + (there.x - distance > nearest ? -distance : distance);
    }
    const float outside = BeyondScreen(camera->WorldToScreen(Pose().ToWorld({place, 0, 0})), {way.x, way.y});
    const Vector3 onLine =
        Pose().ToWorld({std::max(place - outside * scale, std::min(place, nearest)), 0, 0});
    label->Pose().SetPosition(onLine + camera->Pose().Rotation() * (IntoScreen(onLine) * scale));
}

// The rest of the way for a label that an edge would cut, beside its line. One out of sight stays there.
Vector3 MeasuringLine::IntoScreen(Vector3 place) const {
    const engine::Rect free = FreeView::OnScreen();
    const engine::Vector2 size = label->Size();
    const Vector3 seen = engine::Camera::Main()->WorldToScreen(place);
    const auto inwards = [](float position, float extent, float low, float high) {
        return std::max(low + extent / 2 - position, 0.0f) - std::max(position + extent / 2 - high, 0.0f);
    };
    const Vector3 way{inwards(seen.x, size.x, free.Left(), free.Right()),
                      inwards(seen.y, size.y, free.Bottom(), free.Top()), 0};
    const bool isInSight = std::fabs(way.x) < size.x && std::fabs(way.y) < size.y;
    return isInSight ? way : Vector3();
}

// How far its label would have to go back along the line, in interface units.
float MeasuringLine::BeyondScreen(Vector3 place, engine::Vector2 way) const {
    const engine::Rect free = FreeView::OnScreen();
    const engine::Vector2 half = label->Size() / 2;
    const auto beyond = [](float position, float extent, float low, float high, float slope) {
        if (std::fabs(slope) < 0.3f) return 0.0f;
        return (slope > 0 ? position + extent - high : low - position + extent) / std::fabs(slope);
    };
    return std::max({0.0f, beyond(place.x, half.x, free.Left(), free.Right(), way.x),
                     beyond(place.y, half.y, free.Bottom(), free.Top(), way.y)});
}

void MeasuringLine::KeepSize() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const float wanted = MetresPerUnit(*camera, Pose().Position());
    if (std::fabs(wanted - scale) < scale * SIZE_TOLERANCE) return;
    scale = wanted;
    for (const auto& one : {line, ticks[0], ticks[1]}) one->SetWidth(LINE_WIDTH * scale);
    for (const auto& tick : ticks) tick->Pose().SetLocalScale(Vector3::One() * scale);
    PlaceLabel();
}

// --- Several ---

MeasuringLine& MeasuringLines::Next(SceneObject& parent) {
    if (used == lines.size()) lines.push_back(MeasuringLine::Make(parent, view));
    return *lines[used++];
}

void MeasuringLines::HideRest() {
    for (size_t i = used; i < lines.size(); ++i) lines[i]->Hide();
}

void MeasuringLines::Hide() {
    BeginAgain();
    HideRest();
}

}  // namespace app
