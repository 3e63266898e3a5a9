/*
 * Turns taps into one selection and takes it back again. Each frame, Update drops a selection that
 * is no longer active and sends a tap to PickUnder, which finds what lies under it and calls Pick,
 * or lets go if there is nothing. The current view decides which pair of methods is called on the
 * picked component; it is kept with the selection, so that the unpick matches the pick even after
 * the camera has changed. Panel events keep openPanels and isPageClosed up to date, and these
 * decide what the next tap closes or opens again.
 */
#include "app/editing/picking/picker_mode.h"

#include <algorithm>

#include "app/commands/walls/wall_straightening_job_command.h"
#include "app/editing/dragging/entity_transform_controller.h"
#include "app/editing/dragging/object_collision_controller.h"
#include "app/editing/dragging/object_transform_controller.h"
#include "app/editing/measures/object_to_object_distance_controller.h"
#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/editing/picking/building_picks.h"
#include "app/editing/picking/object_picks.h"
#include "app/editing/picking/pickable_entity_component.h"
#include "app/editing/picking/scene_pick.h"
#include "app/home/objects/object_entity.h"
#include "app/home/plan/measure_label.h"
#include "app/home/scene_events.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/pointer/scene_pointer.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/light/light_events.h"
#include "engine/input/input.h"

namespace app {

using engine::SceneObject;

static bool IsAboutMaterials(PanelType panel) {
    switch (panel) {
        case PanelType::WALL:
        case PanelType::MATERIAL_WALL:
        case PanelType::MATERIAL_FLOOR:
        case PanelType::MATERIAL_PAINT:
        case PanelType::BASEBOARD_WALL:
        case PanelType::CEILING_CORNICES_WALL:
            return true;
        default:
            return false;
    }
}

static bool IsAboutObject(PanelType panel) {
    return panel == PanelType::INSPECTOR || panel == PanelType::SCALABLEINSPECTOR;
}

void PickerMode::Awake() {
    SceneEvents::OnAssetDeleted.Add(this, &PickerMode::CheckSelection);
    SceneEvents::OnLampLit.Add(this, &OfferLampIfSelected);
    UIEvents::OnPanelShown.Add(this, [this](PanelContainer container, PanelType type) {
        openPanels[container] = type;
        if (container != PanelContainer::SIDE) return;
        // NONE counts as closed too. With ENVIRONMENT or NONE on the side this becomes true, and a
        // tap on what is already selected gets past the early return in Pick.
        isPageClosed = !IsAboutObject(type) && !IsAboutMaterials(type);
        if (type != PanelType::NONE) StopTellingHowToDrag();  // a phone's panel leaves no room for that
    });
}

// --- Picking ---

struct PickerMode::View {
    void (PickableEntityComponent::*pick)(SceneObject&);
    void (PickableEntityComponent::*unpick)(SceneObject&);
};
// The pointers are to virtual methods, so a call through them runs the override of the picked
// component.
static constexpr PickerMode::View PLAN{&PickableEntityComponent::Pick2D, &PickableEntityComponent::UnPick2D},
    AROUND{&PickableEntityComponent::Pick3D, &PickableEntityComponent::UnPick3D},
    WALK{&PickableEntityComponent::PickWalkMode, &PickableEntityComponent::UnPickWalkMode};

const PickerMode::View* PickerMode::CurrentView() {
    const auto& camera = SceneCameraManager::mainCamera;
    const auto* manager = camera ? camera->Get<SceneCameraManager>() : nullptr;
    if (!manager || manager->cameraInTransition) return nullptr;
    // The camera may be suspended for the very press that selects.
    const CameraBaseState* mode = manager->ShownMode();
    if (!mode) return nullptr;
    if (mode->IsWalk()) return &WALK;
    if (!mode->IsEditing()) return nullptr;
    return mode->IsPlan() ? &PLAN : &AROUND;
}

void PickerMode::Update() {
    if (selected && !selected->IsActive()) DeselectAllObjects();  // undone, or hidden with its wall
    if (InputUtils::IsTapOnScene()) PickUnder(InputUtils::position());
}

void PickerMode::PickUnder(engine::Vector2 position) {
    const View* view = CurrentView();
    // A length, or the knob that turns things, is no way out.
    const auto isOwn = [&] {
        return MeasureLabel::IsAt(position) || ObjectTransformController::Instance()->IsKnobAt(position);
    };
    // The labels and the knob are asked about only while something is selected; otherwise the tap
    // goes on to the scene.
    if (!view || (selected && isOwn())) return;
    if (SceneObject* element = PickFromScene(InputUtils::RayThrough(position), view == &PLAN))
        return Pick(*element);
    // Runs before the selection is cleared, and only if there was one: a division of a wall that
    // has bent nothing is taken back here.
    if (selected) WallStraighteningJobCommand::Run();
    DeselectAllAndCloseMenus();
}

static bool IsObject(const Entity* entity) {
    return dynamic_cast<const ObjectEntity*>(entity);
}

void PickerMode::Pick(SceneObject& element) {
    const View* view = CurrentView();
    auto* pickable = element.GetAbove<PickableEntityComponent>();
    if (!view || !pickable) return;
    // Only walls have parts that mean something by themselves, and not in the plan.
    const bool isFace = view != &PLAN && element.Layer() == engine::Layers::Index("WallFace");
    SceneObject& picked = isFace ? element : pickable->Owner();
    // The part is compared, not the component: another face of the same wall is a new selection,
    // while a second tap on the same one does nothing as long as its page is open.
    if (selectedElement == &picked && !isPageClosed) return;
    // In the plan, parts of the building open no panel that would replace that of the last selection.
    const bool hasPanel = IsObject(GetSelectedEntity()) || IsAboutMaterials(openPanels.at(PanelContainer::SIDE));
    // With a table's inspector open, a tap on the room closes the menus, as nothing would replace
    // them. A tap on a chair only deselects, since the chair opens its own inspector.
    const bool leavesPanel = view == &PLAN && hasPanel && !IsObject(pickable->GetEntityAttached().Get());
    leavesPanel ? DeselectAllAndCloseMenus() : DeselectAllObjects();
    // All of the state is set before the event and the pick, so that whoever asks for the
    // selection during them gets the new one.
    selected = *pickable;
    selectedElement = picked;
    selectedIn = view;
    isPageClosed = false;
    SceneEvents::Trigger_EntitySelected(*pickable->GetEntityAttached());
    (pickable->*view->pick)(picked);
}

// --- Letting go ---

Entity* PickerMode::GetSelectedEntity() const {
    return selected ? selected->GetEntityAttached().Get() : nullptr;
}

bool PickerMode::IsForMaterials() const {
    return selected && IsAboutMaterials(openPanels.at(PanelContainer::SIDE));
}

// A panel goes as by its cross: what is selected stays so.
bool PickerMode::Escape() {
    // One press does one thing: it closes the first open panel in the map's order, and only with
    // none open does it let go of the selection. False means there was nothing to do.
    const auto panel = std::find_if(openPanels.begin(), openPanels.end(),
                                    [](const auto& one) { return one.second != PanelType::NONE; });
    if (panel != openPanels.end()) {
        UIEvents::Trigger_AnimClosePanel(panel->first);
        return true;
    }
    if (!selected) return false;
    DeselectAllAndCloseMenus();
    return true;
}

void PickerMode::DeselectAllObjects() {
    ScenePointer::Instance()->BreakOff();
    // Both are emptied before unpick runs, so a call that comes back here during it finds nothing
    // to unpick a second time. SelectionCleared is sent even if nothing was selected.
    const engine::Ref<PickableEntityComponent> before = std::exchange(selected, {});
    const engine::Ref<SceneObject> element = std::exchange(selectedElement, {});
    if (before && element) (before.Get()->*selectedIn->unpick)(*element);
    SceneEvents::Trigger_SelectionCleared();
}

void PickerMode::DeselectAllAndCloseMenus() {
    DeselectAllObjects();
    UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    UIEvents::Trigger_AnimClosePanel(PanelContainer::TOP);
    UIEvents::Trigger_KillPanel(PanelType::INSPECTOR, false);
}

void PickerMode::DeselectPlaneObjects() {
    // Without a selection the cast of null gives null, so this clears then too. Only a placed
    // object stays selected.
    if (!IsObject(GetSelectedEntity())) DeselectAllObjects();
}

// What undo can no longer bring back goes too, but that is no reason to let go of anything else.
void PickerMode::CheckSelection(engine::Ref<Entity> deleted) {
    // An empty reference clears whatever is selected. Otherwise the entity must be the selected
    // one: a chair that goes leaves a selected table alone.
    if (!deleted || deleted == GetSelectedEntity()) DeselectAllObjects();
}

}  // namespace app
