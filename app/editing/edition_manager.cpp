#include "app/editing/edition_manager.h"

#include "app/commands/job_manager.h"
#include "app/commands/objects/entity_installation_job_command.h"
#include "app/core/keys.h"
#include "app/editing/abilities.h"
#include "app/editing/building/place_instance_mode.h"
#include "app/editing/cursor_controller.h"
#include "app/editing/dragging/entity_transform_controller.h"
#include "app/editing/dragging/object_transform_controller.h"
#include "app/editing/dragging/wall_object_transform_controller.h"
#include "app/editing/picking/picker_mode.h"
#include "app/editing/place_object_mode.h"
#include "app/editing/place_wall_object_mode.h"
#include "app/editing/wall_build_mode.h"
#include "app/home/entity.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/scene_events.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/world_manager.h"
#include "app/ui/covered.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"

namespace app {

static constexpr const char* HOW_TO_PLACE = "HINT_30";

EditionManager::EditionManager()
    : m_wallBuildMode(std::make_unique<WallBuildMode>()),
      m_pickerMode(std::make_unique<PickerMode>()),
      placeObjectMode(std::make_unique<PlaceObjectMode>()),
      placeWallObjectMode(std::make_unique<PlaceWallObjectMode>()),
      placeInstanceMode(std::make_unique<PlaceInstanceMode>()) {}

EditionManager::~EditionManager() = default;

void EditionManager::OnCreated() {
    Owner().Add<ScenePointer>();
    m_wallBuildMode->Awake();
    m_pickerMode->Awake();
    placeObjectMode->Awake();
    placeWallObjectMode->Awake();
    placeInstanceMode->Awake();
    m_currentMode = m_pickerMode.get();
    // What comes later, such as a ruler's ends, is asked for a press before them.
    ObjectTransformController::Instance();
    WallObjectTransformController::Instance();
    EntityTransformController::Instance();

    SceneEvents::OnIdleEditing.Add(this, &EditionManager::SetIdleState);
    SceneEvents::OnSuspendEditing.Add(this, &EditionManager::SetNullState);
    SceneEvents::OnDeselect.Add(this, &EditionManager::DeselectSelectedObject);
    SceneEvents::OnDeselectInPlan.Add(this, &EditionManager::CleanPlaneElementsSelected);
    SceneEvents::OnEntityMade.Add(this, &GiveAbilities);
    const auto endTelling = [] { HintPopupController::Instance()->CloseHintPopup(HOW_TO_PLACE); };
    PlaceObjectMode::objectPlaced.Add(this, endTelling);
    PlaceWallObjectMode::objectPlaced.Add(this, endTelling);
    JobManager::Instance()->onEdited.Add(this, [] {
        if (const auto& camera = SceneCameraManager::mainCamera)
            camera->Get<SceneCameraManager>()->LookAgain();
    });
}

void EditionManager::OnFrame() {
    // With nothing to leave it is left to others: a browser's "back" then leaves the page.
    if (!IsEditorCovered() && engine::Input::WasPressed(keys::LEAVE.code) && Escape()) keys::LEAVE.Take();
    if (m_currentMode) m_currentMode->Update();
    if (m_currentMode) CursorController::Instance()->SetCursor(m_currentMode->Cursor());
}

// One thing at a time.
bool EditionManager::Escape() {
    if (ScenePointer::Instance()->BreakOff() || (m_currentMode && m_currentMode->Escape())) return true;
    const auto& camera = SceneCameraManager::mainCamera;
    const bool isOnItsWay = camera && camera->Get<SceneCameraManager>()->cameraInTransition;
    const bool isInView = UIEvents::OnLeaveView.HasListeners();
    UIEvents::Trigger_LeaveView();
    return isInView || isOnItsWay;
}

// --- Changing the mode ---

void EditionManager::SetMode(EditionBaseState& mode) {
    if (m_currentMode == &mode) return;
    SetNullState();
    m_currentMode = &mode;
    CursorController::Instance()->SetCursor(mode.Cursor());
    mode.Start();
}

void EditionManager::SetIdleState() {
    SetMode(*m_pickerMode);
}

void EditionManager::SetNullState() {
    if (!m_currentMode) return;
    CursorController::Instance()->SetCursor({});
    m_currentMode->End();
    m_currentMode = nullptr;
}

void EditionManager::SetPlaceObjectMode(const std::shared_ptr<ObjectJson>& objectJson) {
    SetMode(*placeObjectMode);
    placeObjectMode->SetSelectedAsset(objectJson);
    CarryOn();
}

void EditionManager::SetPlaceObjectMode(const std::shared_ptr<ObjectVexa>& objectVexa) {
    SetMode(*placeObjectMode);
    placeObjectMode->SetSelectedAsset(objectVexa);
    CarryOn();
}

void EditionManager::SetPlaceWallAssetMode(const std::shared_ptr<ObjectJson>& objectJson) {
    SetMode(*placeWallObjectMode);
    placeWallObjectMode->SetSelectedAsset(objectJson);
    CarryOn();
}

void EditionManager::SetPlaceWallAssetMode(const std::shared_ptr<ObjectVexa>& objectVexa) {
    SetMode(*placeWallObjectMode);
    placeWallObjectMode->SetSelectedAsset(objectVexa);
    CarryOn();
}

void EditionManager::SetPlaceInstanceMode(const std::shared_ptr<IInstantiableData>& instantiableData) {
    SetMode(*placeInstanceMode);
    placeInstanceMode->SetInstanceProcess(instantiableData);
    CarryOn();
}

// The press that picked the thing up on the interface is still held.
void EditionManager::CarryOn() {
    if (m_currentMode == m_pickerMode.get()) return;  // it couldn't be placed
    if (auto* user = dynamic_cast<PointerUser*>(m_currentMode))
        ScenePointer::Instance()->TakeFromInterface(*user);
}

static JobCommand LastEdit() {
    const auto& edits = JobManager::Instance()->GetUndoActions();
    return edits.empty() ? nullptr : edits.back();
}

// Null when nothing could be placed since, which has been said.
static Entity* PlacedSince(const JobCommand& before) {
    const JobCommand last = LastEdit();
    return last == before ? nullptr : dynamic_cast<const EntityInstallationJobCommand&>(*last).Placed();
}

// Whoever looks at a home means it, though a panel may have left the middle of the view beside it.
static engine::Vector3 InHome(engine::Vector3 place) {
    if (FloorEntity::Below(place + engine::Vector3::Up())) return place;
    std::optional<engine::Vector3> nearest;
    for (const Location& room : WorldManager::Instance()->hierarchyIterator->GetLocations()) {
        const engine::Vector3 middle = room.GetLocationBehaviour()->GetLocationCenter();
        const engine::Vector3 seen = engine::Camera::Main()->WorldToScreen(middle);
        const auto distance = [&](engine::Vector3 other) { return engine::Vector3::Distance(place, other); };
        if (FreeView::OnScreen().Contains({seen.x, seen.y}) &&
            (!nearest || distance(middle) < distance(*nearest)))
            nearest = middle;
    }
    return nearest.value_or(place);
}

// On the floor, below what people look at, which is half way up the walls.
static std::optional<engine::Vector3> MiddleOfView() {
    const engine::Ray ray = engine::Camera::Main()->ScreenPointToRay(FreeView::OnScreen().Center());
    const engine::Vector3 halfWay = engine::Vector3::Up() * (BuildMeasures::buildHeight / 2);
    float distance = 0;
    if (!engine::Plane::Through(halfWay, engine::Vector3::Up()).Raycast(ray, distance)) return {};
    return InHome(ray.At(distance) - halfWay);
}

void EditionManager::PlaceInView() {
    constexpr float HINT_SECONDS = 4;
    const bool isForWalls = m_currentMode == placeWallObjectMode.get();
    const auto floor = MiddleOfView();
    const JobCommand before = LastEdit();
    const std::string problem = !floor       ? "HINT_32"
                                : isForWalls ? placeWallObjectMode->PlaceAt(*floor)
                                             : placeObjectMode->PlaceAt(*floor);
    SetIdleState();
    HintPopupController& hints = *HintPopupController::Instance();
    if (!problem.empty()) return hints.Refuse(problem, HINT_SECONDS);
    Entity* placed = PlacedSince(before);
    if (!placed) return;
    m_pickerMode->Pick(placed->Owner());
    hints.SetHintPopupLocationTextForALimitedTime(isForWalls ? "HINT_34" : "HINT_31", HINT_SECONDS);
}

void EditionManager::TellHowToPlace() {
    HintPopupController::Instance()->ShowHintPopupLocation(HOW_TO_PLACE);
}

// --- The history ---

// Whoever compares materials goes on choosing.
void EditionManager::GoThroughHistory(void (JobManager::*step)()) {
    if (ScenePointer::Instance()->BreakOff()) return;
    if (!m_pickerMode->IsForMaterials()) DeselectSelectedObject();
    (JobManager::Instance().Get()->*step)();
}

void EditionManager::Undo() {
    GoThroughHistory(&JobManager::UndoJob);
}

void EditionManager::Redo() {
    GoThroughHistory(&JobManager::RedoJob);
}

// --- The selection ---

void EditionManager::CleanPlaneElementsSelected() {
    if (m_currentMode == m_pickerMode.get()) m_pickerMode->DeselectPlaneObjects();
}

void EditionManager::DeselectSelectedObject() {
    if (m_currentMode == m_pickerMode.get()) m_pickerMode->DeselectAllObjects();
}

}  // namespace app
