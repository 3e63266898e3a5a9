/*
 * Answers the picking of corners, walls and rooms. In the plan, a pick hands the entity to
 * EntityTransformController, marks it, shows lengths around it and tells how to drag it. In the
 * view around, a pick highlights a wall's face or a room's floor and opens the side panel for that
 * surface. Unpicking has to take back what was shown: CornerMarks remembers its corners and walls
 * for that, while a room finds its floor and measurements again by itself.
 */
#include "app/editing/picking/building_picks.h"

#include "app/editing/actions/entity_popup_scene_buttons_controller.h"
#include "app/editing/dragging/entity_transform_controller.h"
#include "app/editing/picking/high_light_controller.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/plan/wall_measures_and_line_renderer.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/painted_surface.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/hint_popup_controller.h"
#include "engine/graphics/sprite_renderer.h"

namespace app {

using engine::SceneObject;

static constexpr const char* HOW_TO_DRAG = "HINT_01";
static constexpr const char* HOW_TO_DRAG_ROOMS = "HINT_02";

// Until they have done it.
static void TellHowToDrag(const char* key) {
    HintPopupController& hints = *HintPopupController::Instance();
    // After a first drag only the text is set, and the hint isn't brought up by itself any more.
    if (EntityTransformController::Instance()->HasDragged()) return hints.SetHintPopupLocationText(key);
    hints.ShowHintPopupLocation(key);
}

void StopTellingHowToDrag() {
    // Closes both, so that whoever calls needn't know which of the hints was given.
    for (const char* key : {HOW_TO_DRAG, HOW_TO_DRAG_ROOMS})
        HintPopupController::Instance()->CloseHintPopup(key);
}

// What was open for the last selection no longer belongs to this one.
static void ResetPanels() {
    UIEvents::Trigger_SetPanelStatus(nullptr);
    UIEvents::Trigger_AnimClosePanel(PanelContainer::TOP);
}

// --- What the plan shows around a selected wall or corner ---

static void ShowCircle(const VertexEntity& corner, bool isVisible) {
    corner.circleSprite->SetEnabled(isVisible);
    corner.borderSprite->SetEnabled(isVisible);
}

// Adds to what is shown already, so that a wall can mark both its ends. Such a wall meets both
// corners and is listed twice, which means that Hide calls HideMeasurements on it twice.
void CornerMarks::Show(const VertexEntity& corner) {
    corners.push_back(corner);
    ShowCircle(corner, true);
    for (const auto& wall : corner.GetAttachedWalls()) {
        walls.push_back(wall);
        wall->GetWallMeasuresAndLineRenderer().UpdateLineRenderPositions();
        wall->GetWallMeasuresAndLineRenderer().ShowMeasurements();
    }
}

void CornerMarks::Hide() {
    // The list is emptied before its entries are visited, so a second Hide finds nothing left to
    // do. References to corners that have been removed are empty and are passed over.
    for (const auto& corner : std::exchange(corners, {})) {
        if (corner) ShowCircle(*corner, false);
    }
    for (const auto& wall : std::exchange(walls, {})) {
        if (wall) wall->GetWallMeasuresAndLineRenderer().HideMeasurements();
    }
    StopTellingHowToDrag();
}

// --- Corners ---

void VertexPickableEntityComponent::Pick2D(SceneObject& picked) {
    DefaultPickableEntityComponent::Pick2D(picked);
    EntityTransformController::Instance()->AddEntitySelected(*_entity);
}

void VertexPickableEntityComponent::PickFunctionalities(SceneObject& picked) {
    DefaultPickableEntityComponent::PickFunctionalities(picked);
    marks.Show(*Get<VertexEntity>());
    TellHowToDrag(HOW_TO_DRAG);
}

// --- Walls ---

void WallPickableEntityComponent::Pick2D(SceneObject&) {
    auto& wall = *Get<WallEntity>();
    HightLightController::Instance()->ActiveHightLight(Owner());
    EntityPopupSceneButtonsController::Instance()->ShowEntityPopup(wall);
    EntityTransformController::Instance()->AddEntitySelected(wall);
    // The lengths of the whole room go first, and those of the rooms behind merged walls as well.
    // Only then do the marks bring up the lengths at the two ends; the other way round, they could
    // be hidden again.
    wall.GetLocationBehaviour()->HideMeasurements();
    for (const auto& other : WallMergedEntityComponent::GetMergedWalls(wall))
        other->GetLocationBehaviour()->HideMeasurements();
    marks.Show(*wall.m_startVertex);
    marks.Show(*wall.m_endVertex);
    wall.GetWallMeasuresAndLineRenderer().SetInHand(true);
    ResetPanels();
    TellHowToDrag(HOW_TO_DRAG);
}

void WallPickableEntityComponent::Pick3D(SceneObject& picked) {
    auto& wall = *Get<WallEntity>();
    // Anything else that belongs to the wall is ignored, and the panels stay as they are.
    if (!(wall.m_frontFace == &picked || wall.m_backFace == &picked)) return;
    HightLightController::Instance()->ActiveHightLight(picked);
    // Must come before IsFrontFaceActive is asked below, which tells the side from the face set
    // here.
    wall.GetWallFaces().SetActiveFace(picked);
    ResetPanels();
    // The back of a wall without mouldings has only its material to choose.
    const WallMoldings& moldings = *wall.GetWallMoldings();
    const bool isFront = wall.GetWallFaces().IsFrontFaceActive();
    // Only mouldings on the picked side count: a baseboard on the front doesn't change what the
    // back opens.
    const bool hasMoldings = moldings.GetMolding({MoldingKind::Baseboard, isFront}) ||
                             moldings.GetMolding({MoldingKind::CeilingCornice, isFront});
    const PaintedSurface face = PaintedSurface::FaceOf(wall, isFront);
    // The front opens the wall's panel even without mouldings. The back does so only if it has a
    // baseboard or a cornice, and otherwise goes straight to the materials.
    if (isFront || hasMoldings) {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::WALL, {face});
    } else {
        UIEvents::Trigger_OpenInternalPanel(PanelContainer::SIDE, PanelType::MATERIAL_WALL, {face});
    }
}

// --- Rooms ---

void RoomEntityPickableComponent::ShowFloor() {
    const auto& room = *Get<Location>();
    // The floor stands for the room, so UnPick2D must turn off the highlight on that same object
    // and not on the room's own.
    HightLightController::Instance()->ActiveHightLight(room.GetFloor().Owner());
    room.GetLocationBehaviour()->ShowMeasurements();
}

void RoomEntityPickableComponent::Pick2D(SceneObject&) {
    EntityTransformController::Instance()->AddEntitySelected(*_entity);
    EntityPopupSceneButtonsController::Instance()->ShowEntityPopup(*_entity);
    TellHowToDrag(HOW_TO_DRAG_ROOMS);
    ShowFloor();
}

// Serves the view around too, since both picks go through ShowFloor.
void RoomEntityPickableComponent::UnPick2D(SceneObject&) {
    const auto& room = *Get<Location>();
    HightLightController::Instance()->DeactiveHightLight(room.GetFloor().Owner());
    room.GetLocationBehaviour()->HideMeasurements();
    StopTellingHowToDrag();
}

void RoomEntityPickableComponent::Pick3D(SceneObject&) {
    ShowFloor();
    // The old state is cleared before the new panel opens, so that the reset can't undo the
    // opening.
    ResetPanels();
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::MATERIAL_FLOOR,
                                {PaintedSurface::FloorOf(*Get<Location>())});
}

}  // namespace app
