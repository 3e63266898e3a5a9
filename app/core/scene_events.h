// The hub for what happens in the scene: objects that come and go, their materials and lamps. Works like
// UIEvents.
#pragma once

#include "app/browser/light_temp.h"
#include "app/catalogue/catalogue_fwd.h"
#include "app/core/hub_event.h"
#include "app/rooms/moldings_id.h"
#include "app/ui/panel_container.h"
#include "app/ui/panel_visual_status.h"
#include "app/view/camera_button_action.h"
#include "engine/math/color.h"
#include "engine/math/vector.h"

namespace app {

class Entity;
class LightController;
class PaintOptions;

class SceneEvents {
public:
    using Material = const std::shared_ptr<MaterialJson>&;

    // --- Placed objects ---
    HUB_EVENT(AssetInstanced, (const ObjectJsonList& objectJson));  // these were placed
    HUB_EVENT(AssetDeleted, (engine::Ref<Entity> entity));  // is being removed; none: nothing is selected now
    HUB_EVENT(RotateWallAsset, ());                         // flip the selected one

    // --- Panel containers ---
    // A question to that container, and its answer.
    HUB_EVENT(GetPanelVisualStatus, (PanelContainer containerType));
    HUB_EVENT(PanelVisualStatusResponse, (PanelContainer containerType, PanelVisualStatus status));

    // --- Materials, paint and mouldings of what is selected ---
    HUB_EVENT(SetMaterial, (Material material));
    // The options are a copy, which later changes in the paint panel don't touch.
    HUB_EVENT(SetPaintMaterial, (const std::shared_ptr<PaintOptions>& paintOptions));
    HUB_EVENT(SetPaintMaterialOptions, (Material material, engine::Color color));  // a paint was chosen
    HUB_EVENT(SetPaintMaterialOptionsDefault, ());  // apply the paint again, if it is already there
    HUB_EVENT(SetFloor, (Material material));
    HUB_EVENT(SetWall, (Material material));
    HUB_EVENT(SetDefaultFloor, ());
    HUB_EVENT(SetDefaultWall, ());
    HUB_EVENT(SetBaseboardType, (MoldingsId moldingId));
    HUB_EVENT(SetCeilingCorniceType, (MoldingsId moldingId));

    // --- Lamps ---
    HUB_EVENT(SetLampLight, (engine::Ref<LightController> lightController));  // the lamp that the others mean
    HUB_EVENT(SetLampTemp, (LightTemp temp, bool isOn));
    HUB_EVENT(SetLampIntensity, (float intensity));

    // --- Camera and construction ---
    // This button of the camera bar looks active.
    HUB_EVENT(ActiveCorrectCameraToggle, (CameraButtonAction action));
    HUB_EVENT(UpdatePivot, (engine::Vector3 newPivotValue));  // the orbit view turns about this point now
    HUB_EVENT(EndWallBuild, ());
};

}  // namespace app
