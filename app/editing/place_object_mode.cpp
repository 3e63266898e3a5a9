/*
 * Holds one product or box from the moment it is taken until it is placed or given up.
 * SetSelectedAsset fills one of two records, and Carry sets the ground, size, walls and ghost that
 * the later steps read. Update moves the ghost and takes taps, while EndDrag ends a drag; both
 * lead to DropAt. Pointer and pointerless placing share FindPlace, which turns a ray into a
 * resting place. Leaving the mode runs End, which clears the records, so whatever still needs them
 * has to come first.
 */
#include "app/editing/place_object_mode.h"

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/commands/job_manager.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/commands/objects/object_3d_vexa_installation_job_command.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/editing/dragging/furniture_drag.h"
#include "app/editing/dragging/object_collision_controller.h"
#include "app/editing/edition_manager.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/placement/free_floor.h"
#include "app/placement/placement_ghost.h"
#include "app/placement/resting_place.h"
#include "app/placement/wall_finder.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Vector3;

static constexpr float HINT_SECONDS = 3;

// Defined here, where WallFinder is a complete type: the header only declares it, and the
// unique_ptr must be able to delete it.
PlaceObjectMode::PlaceObjectMode() = default;
PlaceObjectMode::~PlaceObjectMode() = default;

void PlaceObjectMode::Awake() {
    // Both handlers return at once when nothing is carried, so they may be called at any time.
    UIEvents::OnCancelDropObject.Add(this, &PlaceObjectMode::CancelPlace);
    JobManager::Instance()->onEdited.Add(this, &PlaceObjectMode::LookAtWalls);  // people may undo meanwhile
}

// --- What is carried ---

void PlaceObjectMode::SetSelectedAsset(const std::shared_ptr<ObjectJson>& objectJson) {
    m_selectedObjectJson = objectJson;
    m_selectedVexaObject = nullptr;
    const auto& subType = objectJson->filters.subType;
    // Only the first sub type counts, whatever its case: "Decoracion" goes onto furniture. An
    // empty list gives the floor.
    const std::string kind = subType.empty() ? "" : LowerCase(subType.front());
    Carry(kind == "techo"        ? Ground::Ceiling
          : kind == "decoracion" ? Ground::Furniture
                                 : Ground::Floor,
          Vector3{objectJson->GetLength(), objectJson->GetHeight(), objectJson->GetWidth()} *
              WallEntity::FURNITURE_SCALE);
}

void PlaceObjectMode::SetSelectedAsset(const std::shared_ptr<ObjectVexa>& objectVexa) {
    m_selectedObjectJson = nullptr;
    m_selectedVexaObject = objectVexa;
    // The type of a box is searched for the word, so "cubo techo" goes under the ceiling. Its
    // dimensions are used as they are, without the scale for products.
    Carry(ContainsText(objectVexa->type, "techo") ? Ground::Ceiling : Ground::Floor,
          objectVexa->info.dimensions);
}

// The record must be set before this call, or LookAtWalls would return without making a wallFinder
// for FindPlace.
void PlaceObjectMode::Carry(Ground newGround, Vector3 newSize) {
    ground = newGround;
    size = newSize;
    LookAtWalls();
    if (!ghost) ghost = PlacementGhost::Make(WorldManager::Instance()->GetRoot());
    ghost->SetSize(size);
    ghost->Hide();  // until its first place is known
    // End takes this back.
    Scenery::Instance().m_wallTransparencyController->ShowFloors(true);
}

// Both are made anew after each edit, so that nothing snaps to a wall that is gone or is stopped
// by it.
void PlaceObjectMode::LookAtWalls() {
    if (!IsCarrying()) return;
    walls = FurnitureDrag::WallsOfHome();
    wallFinder = std::make_unique<WallFinder>(*WorldManager::Instance()->hierarchyIterator);
}

// The symbol would cover what is carried, once that is seen.
CursorSymbol PlaceObjectMode::Cursor() const {
    return ghost && ghost->IsShown() ? CursorSymbol() : CursorSymbol::Box();
}

// Listeners of objectPlaced are told last, when nothing is carried any more. The ghost is missing
// if nothing has been carried yet.
void PlaceObjectMode::End() {
    m_selectedObjectJson = nullptr;
    m_selectedVexaObject = nullptr;
    if (ghost) ghost->Hide();
    Scenery::Instance().m_wallTransparencyController->ShowFloors(false);
    objectPlaced.Raise();
}

// --- Carrying it ---

std::optional<Vector3> PlaceObjectMode::FindPlaceAtPointer(engine::Vector2 pointer) const {
    const bool isInView = WorldManager::Instance()->GetScreenRect().Contains(pointer);
    if (!isInView || InputUtils::IsPointerOverInterface()) return {};
    return FindPlace(engine::Camera::Main()->ScreenPointToRay(pointer));
}

// Nobody would find again what is behind a wall: it stays before it. Whoever points at the outside of a room
// means the room.
std::optional<Vector3> PlaceObjectMode::FindPlace(const engine::Ray& ray) const {
    if (ground == Ground::Ceiling) return RestingPlace::UnderCeiling(ray);
    auto wall = wallFinder->InView(ray);
    // A wall seen from behind doesn't stop the ray; FootIndoors below deals with places beyond it.
    if (wall && !wall->isFrontFace) wall.reset();
    // With a wall 8 m away, a floor that the ray meets at 11 m is out of reach.
    const float reach = wall ? Vector3::Distance(ray.origin, wall->position) : engine::INFINITE;
    auto place = ground == Ground::Furniture ? RestingPlace::OnFurniture(ray, {}, reach)
                                             : RestingPlace::OnGround(ray, reach);
    // The ray met the wall before any ground. All four corners go in, so that the whole base
    // stands before the wall and not just its middle.
    if (!place && wall) place = wall->FootFor(Corners());
    // Without a place indoors that fits, it stays where it was pointed at.
    if (place && !wall) place = wallFinder->FootIndoors(*place, Corners()).value_or(*place);
    return place && ground == Ground::Floor ? *place + WayToWalls(*place) : place;
}

std::array<Vector3, 4> PlaceObjectMode::Corners() const {
    const float x = size.x / 2, z = size.z / 2;
    return {{{-x, 0, -z}, {-x, 0, z}, {x, 0, -z}, {x, 0, z}}};
}

// It falls against them as it does when it is moved later.
Vector3 PlaceObjectMode::WayToWalls(Vector3 place) const {
    // Moves a copy of the corners to the place and returns the step still missing, not the new
    // place. FindPlace adds it.
    auto corners = Corners();
    for (Vector3& corner : corners) corner += place;
    return FurnitureSnap::ToWalls(corners, walls);
}

// A place under a ceiling is where the top goes: 2 m of height at 3.1 leaves the bottom at 1.1.
// Elsewhere the place is the bottom already.
Vector3 PlaceObjectMode::BottomAt(Vector3 place) const {
    return place + Vector3::Down() * (ground == Ground::Ceiling ? size.y : 0);
}

// Where only decoration may be.
bool PlaceObjectMode::IsInWall(Vector3 place) const {
    if (ground == Ground::Furniture) return false;
    const Vector3 corner{size.x / 2, 0, size.z / 2};
    // The box is given around the middle of its base, from the base up to the full height, and
    // then put at the bottom of the place.
    return ObjectCollisionController::IsInWall({-corner, corner + Vector3::Up() * size.y},
                                               {BottomAt(place), {}});
}

void PlaceObjectMode::Update() {
    if (!IsCarrying()) return;
    if (InputUtils::isPressUpRight()) return CancelPlace();
    if (const auto place = FindPlaceAtPointer(InputUtils::positionOnDrag())) {
        ghost->Show(BottomAt(*place), {});
        if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
            ghost->SetColor(IsInWall(*place) ? style->errorColor : style->activeSceneColor);
    } else {
        ghost->Hide();
    }
    // A tap on the interface may be the one that has put it into the hand.
    const bool isTap = InputUtils::isPressUp() && !ScenePointer::Instance()->IsDragging();
    // A drag is left to EndDrag, so that one release doesn't drop twice.
    if (isTap && !InputUtils::IsPointerOverInterface()) DropAt(InputUtils::position());
}

// People carry it beside the finger, but tap where they want it.
void PlaceObjectMode::EndDrag() {
    DropAt(InputUtils::positionOnDrag());
}

void PlaceObjectMode::DropAt(engine::Vector2 pointer) {
    if (!IsCarrying()) return;
    const auto place = FindPlaceAtPointer(pointer);
    if (place && !IsInWall(*place)) return PlaceAsset(*place);
    if (place) {
        HintPopupController::Instance()->Refuse("HINT_28", HINT_SECONDS);
    } else if (ground == Ground::Ceiling && !InputUtils::IsPointerOverInterface()) {
        // Seen from above, no ceiling is over the nearest part of a floor.
        HintPopupController::Instance()->SetHintPopupLocationTextForALimitedTime("HINT_36", HINT_SECONDS);
    }
    // A successful drop has returned above, so only a failed one gets here.
    if (InputUtils::isMobile()) CancelPlace();
}

std::optional<Vector3> PlaceObjectMode::FindPlaceAbove(Vector3 floor) const {
    constexpr float ABOVE_ALL = 10;
    // A ceiling is sought upwards from the floor; anything else from 10 m above, so that the ray
    // can meet the top of furniture before the floor.
    return FindPlace(ground == Ground::Ceiling
                         ? engine::Ray{floor, Vector3::Up()}
                         : engine::Ray{floor + Vector3::Up() * ABOVE_ALL, Vector3::Down()});
}

std::string PlaceObjectMode::PlaceAt(Vector3 floor) {
    const auto place = FindPlaceAbove(floor);
    if (!place) return "HINT_32";
    if (IsInWall(*place)) return "HINT_28";
    // If no free place is found nearby, it goes to the first one, even among other things.
    PlaceAsset(FindFreePlaceAround(floor).value_or(*place));
    return "";
}

// In the same room.
std::optional<Vector3> PlaceObjectMode::FindFreePlaceAround(Vector3 floor) const {
    const FreeFloor home(*WorldManager::Instance()->hierarchyIterator);
    // Looks from one metre above the point, so that the floor lies below it. Outside the rooms the
    // result is null, and then only points that are outside too match.
    const auto roomAt = [](Vector3 point) { return FloorEntity::Below(point + Vector3::Up()); };
    const FloorEntity* here = roomAt(floor);
    // The first free place wins, so the order of the ways decides. Each is searched afresh and may
    // snap to a wall or meet other furniture.
    for (const Vector3 way : FreeFloor::Ways()) {
        const auto place = FindPlaceAbove(floor + way);
        if (!place || IsInWall(*place) || roomAt(floor + way) != here) continue;
        // Bounds are built around the middle: 2 m of height on the floor has it at 1 m.
        const Vector3 middle = BottomAt(*place) + Vector3::Up() * (size.y / 2);
        if (home.IsFreeFor({engine::Bounds::Around(middle, size), ground == Ground::Furniture})) return place;
    }
    return {};
}

void PlaceObjectMode::PlaceAsset(Vector3 place) {
    JobCommand command;
    if (m_selectedObjectJson) {
        command = std::make_shared<Object3dInstallationJobCommand>(place, m_selectedObjectJson);
    } else {
        command = std::make_shared<Object3dVexaInstallationJobCommand>(place, m_selectedVexaObject);
    }
    // The command must already hold the record, since End sets both to null when the mode goes
    // idle.
    EditionManager::Instance()->SetIdleState();
    JobManager::Instance()->AddJob(std::move(command));
}

bool PlaceObjectMode::Escape() {
    CancelPlace();
    return true;
}

void PlaceObjectMode::CancelPlace() {
    if (!IsCarrying()) return;
    EditionManager::Instance()->SetIdleState();
    // Comes after the records are cleared: should it lead to CancelDrag, CancelPlace returns at
    // its first line.
    ScenePointer::Instance()->BreakOff();  // the finger may still be there
}

}  // namespace app
