// Materials, paint and mouldings of what is selected.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/core/hub_event.h"
#include "app/rooms/moldings/moldings_id.h"
#include "app/view/materials/apply_all_type.h"
#include "app/view/materials/toggle_paint_option.h"
#include "engine/math/color.h"

namespace app {

class PaintOptions;

namespace UIEvents {

HUB_EVENT(ApplyAllMaterial, (ApplyAllType type, bool status));
HUB_EVENT(CleanButtonConfiguration, ());  // show the clean button if there is something to clean
HUB_EVENT(UpdateCleanButton, (bool enable));
HUB_EVENT(UpdatedWallMolding, ());
HUB_EVENT(UpdatePaintOptions, (TogglePaintOption togglePaintOption, float value));

}  // namespace UIEvents

namespace SceneEvents {

using Material = const std::shared_ptr<MaterialJson>&;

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

}  // namespace SceneEvents

}  // namespace app
