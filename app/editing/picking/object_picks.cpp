/*
 * Answers the selection of a placed object: outlines it, opens its inspector and hands it to the
 * controllers that move and measure it. In the plan the call goes through the default Pick2D,
 * which shows the buttons and comes back to the virtual PickFunctionalities; in the view around,
 * Pick3D calls that itself. The distances follow in both. A lamp whose light comes on after the
 * selection is taken in by OfferLampIfSelected.
 */
#include "app/editing/picking/object_picks.h"

#include "app/catalogue/records/object_json.h"
#include "app/editing/actions/entity_popup_scene_buttons_controller.h"
#include "app/editing/dragging/object_collision_controller.h"
#include "app/editing/dragging/object_transform_controller.h"
#include "app/editing/dragging/wall_object_transform_controller.h"
#include "app/editing/measures/object_to_object_distance_controller.h"
#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/editing/picking/high_light_controller.h"
#include "app/home/objects/light_controller.h"
#include "app/home/objects/vexa_box.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/ui/events/panel_events.h"
#include "app/view/light/light_events.h"

namespace app {

using engine::Ref;
using engine::SceneObject;

// Outlines the object and opens its inspector, with what the inspector needs of it.
static void Inspect(ObjectEntity& object, SceneObject& picked) {
    HightLightController::Instance()->ActiveHightLight(picked);
    UIEvents::Trigger_AnimClosePanel(PanelContainer::TOP);
    const Ref<ObjectEntity> entity = object;
    // An object without m_objectJson gets a panel only if it is a VexaBox; anything else is
    // outlined and opens none.
    if (object.m_objectJson) {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::INSPECTOR,
                                    {object.m_objectJson, entity, true, object.GetData(true)});
    } else if (const auto* box = dynamic_cast<const VexaBox*>(&object)) {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::SCALABLEINSPECTOR,
                                    {box->GetVexaData(), entity, true, object.GetData(true)});
    }
    // Sets the extra panel to none, so callers must offer the lamp or the turning after Inspect,
    // or it would be replaced here.
    UIEvents::Trigger_ShowExtraPanel(ExtraPanelType::None);
}

static void ShowLamp(LightController& light) {
    UIEvents::Trigger_ShowExtraPanel(ExtraPanelType::LampIlumination);
    SceneEvents::Trigger_SetLampLight(light);
}

// False for what is no lamp.
static bool ShowLamp(const ObjectEntity& object) {
    // The light is looked for below the object. None means false, and one that is lit later comes
    // through OfferLampIfSelected.
    auto* light = object.Owner().GetBelow<LightController>();
    if (light) ShowLamp(*light);
    return light;
}

// Needs a light that exists. Floor and wall objects are selected in separate controllers, so both
// are asked; a lamp selected in neither leaves the extra panel alone.
void OfferLampIfSelected(Ref<LightController> light) {
    const auto* lamp = light->Owner().GetAbove<ObjectEntity>();
    if (lamp && (ObjectTransformController::Instance()->selectedAsset == lamp ||
                 WallObjectTransformController::Instance()->selectedAsset.Get() == lamp))
        ShowLamp(*light);
}

// --- On floors and under ceilings ---

void ObjectPickableEntityComponent::PickFunctionalities(SceneObject& picked) {
    auto& object = *Get<ObjectEntity>();
    Inspect(object, picked);
    ShowLamp(object);
    ObjectTransformController::Instance()->SetSelectedObject(object);
    ObjectCollisionController::Instance()->SetCollisionsToObject(object);
    ObjectToObjectDistanceController::Instance()->SetAssetSelected(object);
}

void ObjectPickableEntityComponent::Pick2D(SceneObject& picked) {
    DefaultPickableEntityComponent::Pick2D(picked);
    ObjectWallDistanceController::Instance()->SetAssetDistances(*Get<ObjectEntity>());
}

// PickWalkMode isn't overridden, so in the walk PickFunctionalities runs alone, without these
// buttons and distances.
void ObjectPickableEntityComponent::Pick3D(SceneObject& picked) {
    PickFunctionalities(picked);
    EntityPopupSceneButtonsController::Instance()->ListenFor(*_entity);
    ObjectWallDistanceController::Instance()->SetAssetDistances(*Get<ObjectEntity>());
}

// --- On walls ---

// Doors and windows can be turned to the other side, unless they were made to measure.
static bool CanBeTurned(const WallObjectEntity& object) {
    if (!OpensWall(object.m_wallAssetTypeSelected)) return false;
    // An object without m_objectJson counts as not made to measure, so it can be turned; one whose
    // record is scalable can't.
    return !object.m_objectJson || !object.m_objectJson->IsScalable();
}

void WallObjectPickableEntityComponent::PickFunctionalities(SceneObject& picked) {
    auto& object = *Get<WallObjectEntity>();
    Inspect(object, picked);
    WallObjectTransformController::Instance()->SetSelectedObject(object);
    // The lamp goes first, as both use the extra panel: a wall object with a light isn't offered
    // the turning.
    if (!ShowLamp(object) && CanBeTurned(object))
        UIEvents::Trigger_ShowExtraPanel(ExtraPanelType::ConstructiveElementRotation);
}

void WallObjectPickableEntityComponent::Pick2D(SceneObject& picked) {
    DefaultPickableEntityComponent::Pick2D(picked);
    ObjectWallDistanceController::Instance()->SetWallAssetDistances2D(*Get<WallObjectEntity>());
}

void WallObjectPickableEntityComponent::Pick3D(SceneObject& picked) {
    PickFunctionalities(picked);
    EntityPopupSceneButtonsController::Instance()->ListenFor(*_entity);
    ObjectWallDistanceController::Instance()->SetWallAssetDistances3D(*Get<WallObjectEntity>());
}

}  // namespace app
