#include "app/view/cameras/beside_panels.h"

#include "app/core/broker_event_manager.h"
#include "app/home/objects/object_entity.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/scene_events.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/ui/covered.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/floor_plan_canvas.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"

namespace app {

using engine::Rect;
using engine::Vector2;
using engine::Vector3;

static constexpr float SECONDS = 0.5f;  // as long as the panel takes

static Rect Between(const Rect& from, const Rect& to, float way) {
    const auto mix = [way](float a, float b) { return engine::Lerp(a, b, way); };
    return {mix(from.x, to.x), mix(from.y, to.y), mix(from.width, to.width), mix(from.height, to.height)};
}

static Vector2 Screen() {
    return engine::Host::Current().display.Shape().size;
}

Rect BesidePanels::FreeNow() {
    const Rect part = FreeView::AroundAxis();
    const Vector2 screen = Screen();
    return {part.x / screen.x, part.y / screen.y, part.width / screen.x, part.height / screen.y};
}

// How much more has to be seen for the home to fit there just as well.
static float Widening(const Rect& before, const Rect& now) {
    const auto size = [screen = Screen(), drawing = PanCameraController::Drawing()](const Rect& part) {
        const Rect free{part.x * screen.x, part.y * screen.y, part.width * screen.x, part.height * screen.y};
        return PanCameraController::WholeHome(free, drawing).size;
    };
    return size(now) / size(before);
}

Vector3 BesidePanels::Aside(const Rect& part, float height) {
    const Vector2 way = part.Center() - Vector2{0.5f, 0.5f}, screen = Screen();
    return {way.x * height * screen.x / screen.y, way.y * height, 0};
}

// In shares of the screen.
static Vector2 LensShift() {
    const Vector2 screen = Screen(), way = FreeView::Axis() - screen / 2;
    return {way.x / screen.x, way.y / screen.y};
}

void BesidePanels::OnCreated() {
    SceneEvents::OnEntitySelected.Add(this, [this](Entity& entity) { selected = entity; });
    SceneEvents::OnSelectionCleared.Add(this, [this] { selected = nullptr; });
    BrokerEventManager::editorModeOnEvent.Add(this, [this] { isNewHome = true; });
    UIEvents::OnSetShow360Mode.Add(this, [this](bool isOn) {
        isPresented = isOn;
        Aim();
    });
    FreeView::SetAimed(false);
    free = FreeNow();
    UIEvents::OnPanelShown.Add(this, [this](PanelContainer container, PanelType type) {
        if (container != PanelContainer::SIDE) return;
        hasPanel = type != PanelType::NONE;
        hasPictures = type == PanelType::RENDER;
        Aim();
    });
}

void BesidePanels::OnStart() {
    Get<SceneCameraManager>()->OnModeChanged.Add(this, [this](CameraBaseState*) { Forget(); });
}

void BesidePanels::Forget() {
    goal.reset();
    beforeCarrying.reset();
    glide.reset();
}

// While something is dragged the home stands still below it, and follows later. What comes from a panel
// doesn't stand there yet.
CameraBaseState* BesidePanels::View() const {
    const auto& manager = *Get<SceneCameraManager>();
    return ScenePointer::Instance()->IsCarrying() ? manager.ShownMode() : manager.currentMode;
}

void BesidePanels::Aim() {
    isDue = true;
    FreeView::SetAimed(hasPictures || isPresented);
}

// --- What people work on ---

static std::vector<Vector3> CornersOf(const engine::Bounds& box) {
    std::vector<Vector3> corners;
    for (const float x : {box.min.x, box.max.x}) {
        for (const float y : {box.min.y, box.max.y}) {
            for (const float z : {box.min.z, box.max.z}) corners.push_back({x, y, z});
        }
    }
    return corners;
}

// With the upper edges of their walls.
static std::vector<Vector3> WithWalls(std::vector<Vector3> corners) {
    const size_t count = corners.size();
    for (size_t i = 0; i < count; ++i)
        corners.push_back(corners[i] + Vector3::Up() * BuildMeasures::buildHeight);
    return corners;
}

static Vector3 FootOf(const VertexEntity& corner) {
    return {corner.GetPosition().x, 0, corner.GetPosition().z};
}

static std::vector<Vector3> CornersOf(Entity& entity) {
    if (const auto* wall = dynamic_cast<const WallEntity*>(&entity))
        return WithWalls({FootOf(*wall->m_startVertex), FootOf(*wall->m_endVertex)});
    const auto* object = dynamic_cast<const ObjectEntity*>(&entity);
    return CornersOf(object ? object->GetRendererBounds() : entity.GetBounds());
}

static std::vector<Vector3> CornersOfRoomAround(const Entity& entity) {
    const ILocationBehaviour* room = entity.GetLocationBehaviour().Get();
    const FloorEntity* floor = room ? nullptr : FloorEntity::Below(entity.Pose().Position() + Vector3::Up());
    if (floor) room = floor->GetLocationBehaviour().Get();
    return room ? room->GetVerticesPositionInSequence() : std::vector<Vector3>{};
}

// In the plan with the picture that it is built over.
static std::vector<Vector3> CornersOfHome() {
    std::vector<Vector3> corners;
    const FloorPlanCanvas& picture = *FloorPlanCanvas::Instance();
    if (engine::Camera::Main()->IsOrthographic() && picture.IsVisible())
        corners = CornersOf(picture.GetBounds());
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices())
        corners.push_back(FootOf(corner));
    return corners;
}

// As shares of the screen.
static Rect Seen(const std::vector<Vector3>& points, const engine::Matrix4& sight) {
    Vector2 low{engine::INFINITE, engine::INFINITE}, high = low * -1;
    for (const Vector3 point : points) {
        const Vector3 seen = sight.Project(point);
        low = {std::min(low.x, (seen.x + 1) / 2), std::min(low.y, (seen.y + 1) / 2)};
        high = {std::max(high.x, (seen.x + 1) / 2), std::max(high.y, (seen.y + 1) / 2)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

static Rect Grown(const Rect& part, float x, float y) {
    return {part.x - x, part.y - y, part.width + 2 * x, part.height + 2 * y};
}

// In the last frame.
bool BesidePanels::Showed(const Points& points) const {
    constexpr float TOLERANCE = 0.05f;  // of the screen
    const Rect part = Grown(wasFree, TOLERANCE, TOLERANCE), seen = Seen(points, sight);
    return !points.empty() && seen.x >= part.x && seen.y >= part.y && seen.Right() <= part.Right() &&
           seen.Top() <= part.Top();
}

bool BesidePanels::ShowedHome() const {
    return Showed(CornersOfHome());
}

BesidePanels::Points BesidePanels::WorkedOn() const {
    return selected ? CornersOfRoomAround(*selected) : CornersOfHome();
}

std::optional<Rect> BesidePanels::MakeRoom() const {
    if (!hasPanel || hasPictures || isPresented) return {};
    Points around = WorkedOn();
    if (Showed(around)) {
        if (selected) {
            const Points itself = CornersOf(*selected);  // a wall is higher than the floor
            around.insert(around.end(), itself.begin(), itself.end());
        } else {
            around = WithWalls(around);
        }
        if (const auto part = Beside(around)) return part;
    }
    return selected && keepsScale ? Beside(CornersOf(*selected)) : std::nullopt;
}

// As near to the present one as it gets. Where the home may be seen from farther away, it then lies in the
// middle.
std::optional<Rect> BesidePanels::Beside(const Points& points) const {
    constexpr float MARGIN = 20;      // interface units
    constexpr float CLOSE = 0.0002f;  // of the screen
    const Rect open = Grown(FreeNow(), -MARGIN / Screen().x, -MARGIN / Screen().y);
    const auto push = [](float low, float high, float least, float most) {
        return high > most ? most - high : std::max(least - low, 0.0f);
    };
    Rect part = free;
    bool isFitted = false;
    Vector2 last, pace{1, 1};
    for (int i = 0; i < 40; ++i) {  // what is near the camera moves farther on the screen
        const Rect seen = Seen(points, SightOf(MadeFor(part)));
        const float excess = std::max(seen.width / open.width, seen.height / open.height);
        if (excess > 1) {
            if (keepsScale) return {};
            part = Grown(part, part.width * (1 / excess - 1) / 2, part.height * (1 / excess - 1) / 2);
            isFitted = true;
        }
        const Vector2 way = isFitted ? open.Center() - seen.Center()
                                     : Vector2{push(seen.x, seen.Right(), open.x, open.Right()),
                                               push(seen.y, seen.Top(), open.y, open.Top())};
        if (way.x * last.x < 0) pace.x /= 2;  // the last step was too long
        if (way.y * last.y < 0) pace.y /= 2;
        last = way;
        part.x += way.x * pace.x;
        part.y += way.y * pace.y;
        if (excess < 1 + CLOSE && way.Length() < CLOSE) break;
    }
    return part;
}

// --- The view ---

// Into a window of another shape, or in place of the home before.
void BesidePanels::FitHome() {
    BeginAnew();
    View()->ShowWholeHome();
}

void BesidePanels::BeginAnew() {
    Forget();
    free = FreeNow();
    Get<engine::Camera>()->SetLensShift(LensShift());
    isDue = false;
    way = 1;
}

bool BesidePanels::AimForCarrying(const CameraBaseState& view) {
    const bool isCarrying = ScenePointer::Instance()->IsCarrying() && !isFlying;
    if (isCarrying == beforeCarrying.has_value()) {
        if (isCarrying && glide) {  // the panel may close meanwhile
            const float rest = 1 - engine::easing::CircularOut(way);
            glide = {{glide->pose.position * rest, {}}, glide->size * rest};
        }
        return isCarrying;
    }
    const CameraView now = view.Now();
    CameraView next = now;
    if (isCarrying) {
        beforeCarrying = {Glided(1 - engine::easing::CircularOut(way)), free};
        goal.reset();
        // Whoever aims at a room of the plan would miss it if that moved. In 3D too little of the floor is
        // seen.
        if (!view.IsPlan() && ShowedHome()) next = view.OfWholeHome();
    } else {
        next = beforeCarrying->view;
        goal = beforeCarrying->part;
        beforeCarrying.reset();
    }
    glide = {{next.pose.position - now.pose.position, {}}, next.size - now.size};
    return true;
}

void BesidePanels::OnAfterFrame() {
    const auto& manager = *Get<SceneCameraManager>();
    CameraBaseState* view = View();
    if (!view || IsBehindPage()) return;  // the bars, which have made room for the page, come back
    auto& camera = *Get<engine::Camera>();
    const engine::ScreenShape shape = engine::Host::Current().display.Shape();
    const std::pair now{shape.size, shape.safeArea};
    const bool isResized = std::exchange(screen, now) != now;
    const bool hasNewHome = isNewHome && !WorldManager::Instance()->hierarchyIterator->GetWalls().IsEmpty();
    if (!manager.cameraInTransition && (hasNewHome || (isResized && ShowedHome()))) {
        if (hasNewHome) isNewHome = false;
        FitHome();
    } else if (isResized) {
        isDue = true;
    }
    // What opens or closes while the camera is on its way to a view waits until it is there.
    const bool wasFlying = isFlying;
    isFlying = manager.cameraInTransition || view->IsPlan() != camera.IsOrthographic();
    if (isFlying && !wasFlying) free = FreeNow();
    if (wasFlying && !isFlying && !(free == FreeNow())) {
        sight = SightOf(view->Now());
        isDue = true;
    }
    // Elsewhere people stand where they want to.
    const bool isOutside = view->IsEditing();
    if (std::exchange(isDue, false)) {
        if (!AimForCarrying(*view)) {
            glide.reset();
            // Upright, a phone is too narrow for what it showed on its side.
            keepsScale = !(isResized && hasPanel ? Showed(WorkedOn()) : ShowedHome());
            goal = isOutside ? MakeRoom() : std::nullopt;
        }
        from = free;
        shiftBefore = camera.LensShift();
        way = 0;
    }
    const bool isMoving = way < 1;
    const float doneBefore = engine::easing::CircularOut(way);
    way = std::min(way + engine::Frame::Delta() / SECONDS, 1.0f);
    const float done = engine::easing::CircularOut(way);
    camera.SetLensShift(shiftBefore + (LensShift() - shiftBefore) * done);

    const Rect next = goal.value_or(FreeNow());
    if (isFlying) {
        from = free;
    } else if (isMoving && isOutside && !glide) {
        MoveTo(Between(from, next, done));
    } else {
        from = free = next;
        if (isMoving && glide) view->Take(Glided(done - doneBefore));
    }
    sight = SightOf(view->Now());
    wasFree = isFlying ? free : FreeNow();
}

CameraPositionAndRotation BesidePanels::Fit(const CameraPositionAndRotation& pose, Vector3 pivot,
                                            const Rect& before, const Rect& now) {
    return Fit(pose, pivot, before, now, Widening(before, now));
}

CameraPositionAndRotation BesidePanels::Fit(const CameraPositionAndRotation& pose, Vector3 pivot,
                                            const Rect& before, const Rect& now, float widening) {
    if (before == now) return pose;
    const float height = CameraBaseState::SeenHeight();
    const float depth = Vector3::Dot(pivot - pose.position, pose.rotation * Vector3::Forward());
    const float newDepth = depth * widening;
    const Vector3 step =
        Aside(before, depth * height) - Aside(now, newDepth * height) + Vector3{0, 0, depth - newDepth};
    return {pose.position + pose.rotation * step, pose.rotation};
}

CameraView BesidePanels::MadeFor(const Rect& next) const {
    const float widening = keepsScale || free.Size() == next.Size() ? 1 : Widening(free, next);
    return View()->Beside(View()->Now(), free, next, widening);
}

// As if the lens weren't shifted for pictures: so do the parts lie that views are made for.
engine::Matrix4 BesidePanels::SightOf(const CameraView& view) const {
    using engine::Matrix4;
    const auto& camera = *Get<engine::Camera>();
    const Matrix4 lens =
        camera.IsOrthographic()
            ? Matrix4::Orthographic(view.size, camera.Aspect(), camera.Near(), camera.Far())
            : Matrix4::Perspective(camera.FieldOfView(), camera.Aspect(), camera.Near(), camera.Far());
    return lens * Matrix4::Pose(view.pose.position, view.pose.rotation, Vector3::One()).Inverse();
}

void BesidePanels::MoveTo(const Rect& next) {
    if (next == free) return;
    const CameraView view = MadeFor(next);
    free = next;
    View()->Take(view);
}

CameraView BesidePanels::Glided(float share) const {
    CameraView view = View()->Now();
    if (!glide) return view;
    view.pose.position += glide->pose.position * share;
    view.size += glide->size * share;
    return view;
}

}  // namespace app
