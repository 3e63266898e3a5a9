/*
 * Lets a door, window, picture or box be carried to a wall and hung there by a job. A selection is
 * kept either as product or as box, with its measures in shape. Update turns the pointer into a
 * spot, the spot into a place and the place into a problem or none, which colours the ghost. Drop
 * walks the same path again and hangs the thing only where there is no problem, while PlaceAt
 * tries places around a point instead. Start has to come before the first selection, since Carry
 * uses the ghost made there.
 */
#include "app/editing/place_wall_object_mode.h"

#include "app/catalogue/records/object_vexa.h"
#include "app/commands/job_manager.h"
#include "app/commands/objects/wall_object_3d_installation_job_command.h"
#include "app/commands/objects/wall_object_3d_vexa_installation_job_command.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/editing/edition_manager.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/objects/mounting_height.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/plan/wall_object_place_holder_controller.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/placement/placement_ghost.h"
#include "app/placement/wall_finder.h"
#include "app/placement/wall_object_shape.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/pointer/input_utils.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Vector3;

static constexpr float HINT_SECONDS = 3;
static constexpr float ABOVE_PLAN = 4;
static constexpr float FARTHEST = 100;       // from the camera: towards the horizon it would fly away
static constexpr float BEFORE_WALL = 0.03f;  // so far the box around a door stands out of both faces

// Both stand here and not in the header, which only forward-declares WallObjectShape and
// WallFinder: destroying their unique_ptr needs the full types.
PlaceWallObjectMode::PlaceWallObjectMode() = default;
PlaceWallObjectMode::~PlaceWallObjectMode() = default;

// --- Coming and going ---

void PlaceWallObjectMode::Start() {
    UIEvents::OnCancelDropObject.Add(this, &PlaceWallObjectMode::CancelPlace);
    JobManager::Instance()->onEdited.Add(this, &PlaceWallObjectMode::LookAtWalls);
    if (!ghost) {
        ghost = PlacementGhost::Make(WorldManager::Instance()->GetRoot());
        symbol = WallObjectPlaceHolderController::Make(ghost->Owner());
    }
    // Edits made while the mode was off went unheard, so the walls are looked up afresh.
    LookAtWalls();
}

// Clearing the other pointer keeps just one of the two set, by which HeightOn and PlaceAsset tell
// product from box. The product is dereferenced at once and mustn't be null.
void PlaceWallObjectMode::SetSelectedAsset(const std::shared_ptr<ObjectJson>& product) {
    m_selectedObject = product;
    m_vexaSelectedObject = nullptr;
    Carry(*product);
}

void PlaceWallObjectMode::SetSelectedAsset(const std::shared_ptr<ObjectVexa>& box) {
    m_selectedObject = nullptr;
    m_vexaSelectedObject = box;
    Carry(*box);
}

void PlaceWallObjectMode::Carry(const WallObjectShape& newShape) {
    shape = std::make_unique<WallObjectShape>(newShape);
    Vector3 visible = shape->size;
    // Only the shown box grows; shape keeps the real depth for the checks. In a wall 0.1 wide a
    // door 0.1 deep is shown 0.1 + 2 * 0.03 = 0.16 deep, otherwise it would vanish inside the
    // wall.
    if (OpensWall(shape->type)) visible.z = std::max(visible.z, BuildMeasures::GetWidth() + 2 * BEFORE_WALL);
    ghost->SetSize(visible);
    const Vector3 size = shape->size / WallEntity::FURNITURE_SCALE;
    symbol->SetDimensions(shape->type, size.x, size.z, m_selectedObject && IsSliding(*m_selectedObject));
    ghost->Hide();  // until its first place is known
}

// The symbol would cover what is carried, once that is seen.
CursorSymbol PlaceWallObjectMode::Cursor() const {
    return ghost && ghost->IsShown() ? CursorSymbol() : CursorSymbol::Box();
}

// Raises objectPlaced last, when the hand is already empty. From then on Update, Drop and
// CancelPlace do nothing until the next selection.
void PlaceWallObjectMode::End() {
    UIEvents::OnCancelDropObject.Remove(this, &PlaceWallObjectMode::CancelPlace);
    JobManager::Instance()->onEdited.Remove(this, &PlaceWallObjectMode::LookAtWalls);
    m_selectedObject = nullptr;
    m_vexaSelectedObject = nullptr;
    if (ghost) ghost->Hide();
    objectPlaced.Raise();
}

bool PlaceWallObjectMode::Escape() {
    CancelPlace();
    return true;
}

void PlaceWallObjectMode::CancelPlace() {
    if (!IsCarrying()) return;
    EditionManager::Instance()->SetIdleState();
    ScenePointer::Instance()->BreakOff();  // the finger may still be there
}

void PlaceWallObjectMode::LookAtWalls() {
    walls = std::make_unique<WallFinder>(*WorldManager::Instance()->hierarchyIterator);
}

// --- In the hand ---

static std::optional<Vector3> OnGround(engine::Vector2 pointer) {
    const engine::Ray ray = engine::Camera::Main()->ScreenPointToRay(pointer);
    float distance = 0;
    if (!engine::Plane::Through({}, Vector3::Up()).Raycast(ray, distance)) return {};
    return ray.At(distance);
}

void PlaceWallObjectMode::Update() {
    if (!IsCarrying()) return;
    if (InputUtils::isPressUpRight()) return CancelPlace();
    if (const auto spot = SpotAtPointer()) {
        const WallPlace place = PlaceOn(*spot);
        ShowGhost(place, ProblemOf(place).empty());
    } else {
        ShowInHand();
    }
    // A tap on the interface may be the one that has put it into the hand.
    const bool isTap = InputUtils::isPressUp() && !ScenePointer::Instance()->IsDragging();
    // A drag that ends reaches Drop through EndDrag, so only a release without a drag is handled
    // here; otherwise one release would drop twice.
    if (isTap && !InputUtils::IsPointerOverInterface()) Drop();
}

void PlaceWallObjectMode::Drop() {
    if (!IsCarrying()) return;
    if (const auto spot = SpotAtPointer()) {
        const WallPlace place = PlaceOn(*spot);
        const std::string problem = ProblemOf(place);
        if (problem.empty()) return PlaceAsset(place);
        HintPopupController::Instance()->Refuse(problem, HINT_SECONDS);
    } else if (!InputUtils::IsPointerOverInterface()) {
        HintPopupController::Instance()->SetHintPopupLocationTextForALimitedTime("HINT_27", HINT_SECONDS);
    }
    if (InputUtils::isMobile()) CancelPlace();
}

// Takes the first place without a problem that hides nothing already hanging; if each such place
// hides something, the first of them will do. Start and a selection have to come before, as walls
// and shape are used unchecked.
std::string PlaceWallObjectMode::PlaceAt(Vector3 floor) {
    const std::vector<WallSpot> spots = walls->Around(floor, shape->size.x / 2);
    if (spots.empty()) return "HINT_32";
    std::optional<WallPlace> crowded;  // the first one where others hang
    for (const WallSpot& spot : spots) {
        for (const WallPlace& place : PlacesBeside(spot)) {
            if (!ProblemOf(place).empty()) continue;
            if (!shape->HidesOthers(*place.wall, place.position, place.rotation)) {
                PlaceAsset(place);
                return "";
            }
            if (!crowded) crowded = place;
        }
    }
    // Nothing was free of problems, so the front spot's own place has one too and the key returned
    // can't be empty, which would mean success.
    if (!crowded) return ProblemOf(PlaceOn(spots.front()));
    PlaceAsset(*crowded);
    return "";
}

// Pictures hang side by side; a second door belongs into another wall.
std::vector<WallPlace> PlaceWallObjectMode::PlacesBeside(const WallSpot& spot) const {
    constexpr float STEP = 0.1f;
    std::vector<WallPlace> places{PlaceOn(spot)};
    if (TakesWholeWall(shape->type)) return places;
    // Offsets run 0, 0.1, -0.1, 0.2, -0.2 and so on, so nearer places come first. A wall 0.35 long
    // gives 1 + 3 * 2 = 7 places. Some may lie beyond an end of the wall; ProblemOf sorts these
    // out.
    for (float aside = STEP; aside < spot.wall->wallLenght; aside += STEP) {
        for (const float way : {aside, -aside}) {
            places.push_back(places.front());
            places.back().position += spot.wall->GetWallDirection() * way;
        }
    }
    return places;
}

static bool IsInView(engine::Vector2 pointer) {
    return !InputUtils::IsPointerOverInterface() &&
           WorldManager::Instance()->GetScreenRect().Contains(pointer);
}

std::optional<WallSpot> PlaceWallObjectMode::SpotAt(engine::Vector2 pointer) const {
    if (!IsInView(pointer)) return {};
    const engine::Camera& camera = *engine::Camera::Main();
    if (!camera.IsOrthographic()) return walls->InView(camera.ScreenPointToRay(pointer));
    // In the plan the point on the ground below the pointer counts. The dereference relies on the
    // orthographic camera looking down, so that its ray meets the ground.
    return walls->InPlan(*OnGround(pointer), !OpensWall(shape->type));
}

// People carry it beside the finger, but also put the finger itself onto the wall.
std::optional<WallSpot> PlaceWallObjectMode::SpotAtPointer() const {
    const auto beside = SpotAt(InputUtils::positionOnDrag());
    return beside ? beside : SpotAt(InputUtils::position());
}

// No wall is near: it is seen all the same, standing on the ground.
void PlaceWallObjectMode::ShowInHand() {
    const engine::Vector2 pointer = InputUtils::positionOnDrag();
    const auto point = IsInView(pointer) ? OnGround(pointer) : std::nullopt;
    if (!point || Vector3::Distance(*point, engine::Camera::Main()->Pose().Position()) > FARTHEST)
        return ghost->Hide();
    ghost->Show({point->x, engine::Camera::Main()->IsOrthographic() ? ABOVE_PLAN : 0, point->z}, {});
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
        ghost->SetColor(style->errorColor);
}

WallPlace PlaceWallObjectMode::PlaceOn(const WallSpot& spot) const {
    const Vector3 normal = spot.wall->GetWallNormal(spot.isFrontFace);
    Vector3 position = spot.position + normal * shape->originBeforeWall;
    position.y = HeightOn(*spot.wall).bottom;
    return {spot.wall, position, engine::Quaternion::LookRotation(-normal)};
}

MountingHeight PlaceWallObjectMode::HeightOn(const WallEntity& wall) const {
    return m_selectedObject ? MountingHeight::Of(*m_selectedObject, wall.height)
                            : MountingHeight::Of(*m_vexaSelectedObject, wall.height);
}

// There is wall enough in line, but a corner of another room has divided it.
static bool GoesOnBeside(const WallEntity& wall, Vector3 middle, float half) {
    const Vector3 side = wall.GetWallDirection() * half;
    const auto isBeforeWall = [&](Vector3 point) {
        return WallMergedEntityComponent::IsWithinLength(wall.GetWallAssets().WallNowAt(point), point);
    };
    return isBeforeWall(middle - side) && isBeforeWall(middle + side);
}

std::string PlaceWallObjectMode::ProblemOf(const WallPlace& place) const {
    const WallEntity& wall = *place.wall;
    if (!HeightOn(wall).fits) return "HINT_25";
    const Vector3 start = wall.m_startVertex->GetPosition(), end = wall.m_endVertex->GetPosition();
    const float along = Vector3::Dot(place.position - start, wall.GetWallDirection());
    const float half = shape->size.x / 2 + BuildMeasures::GetCornerRadius();
    // The middle has to lie strictly between the limits. On a wall 4 long, a thing 1 wide with
    // corner radius r needs more than 0.5 + r and less than 3.5 - r; a wall no longer than 2 *
    // half takes nothing.
    if (along <= half || along >= Vector3::Distance(start, end) - half)
        return GoesOnBeside(wall, start + wall.GetWallDirection() * along, half) ? "HINT_46" : "HINT_23";
    return shape->RunsIntoOthers(wall, place.position, place.rotation) ? "HINT_24" : "";
}

void PlaceWallObjectMode::ShowGhost(const WallPlace& place, bool isValid) {
    // The ghost is set by its bottom, so x and z come from the middle of the box but y from the
    // place, whose y is the bottom.
    Vector3 position = shape->BoxAt(place.position, place.rotation).center;
    // In the plan it would lie below its wall.
    position.y = engine::Camera::Main()->IsOrthographic() ? ABOVE_PLAN : place.position.y;
    ghost->Show(position, place.rotation);
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
        ghost->SetColor(isValid ? style->activeSceneColor : style->errorColor);
}

// A product that doesn't open the wall is moved by half its depth along the rotation, towards the
// wall: a picture 0.04 deep by 0.02. Boxes and openings are handed on where PlaceOn put them.
void PlaceWallObjectMode::PlaceAsset(WallPlace place) {
    if (m_vexaSelectedObject) {
        JobManager::Instance()->AddJob(
            std::make_shared<WallObject3dVexaInstallationJobCommand>(place, m_vexaSelectedObject));
    } else {
        // On the face, where products are hung.
        if (!OpensWall(shape->type))
            place.position += place.rotation * Vector3::Forward() * (shape->size.z / 2);
        JobManager::Instance()->AddJob(
            std::make_shared<WallObject3dInstallationJobCommand>(place, m_selectedObject));
    }
    // Comes last, because End lets go of the selected object that the job needs.
    EditionManager::Instance()->SetIdleState();
}

}  // namespace app
