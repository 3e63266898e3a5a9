// Finding products, and what is done with the one that was found.
#pragma once

#include <string>
#include <vector>

#include "app/core/hub_event.h"
#include "app/core/settings/panel_type.h"
#include "app/ui/events/asset_list_object_type.h"
#include "app/ui/events/object_type.h"
#include "engine/object/scene_object.h"

namespace app {

namespace UIEvents {

using Words = const std::vector<std::string>&;

HUB_EVENT(SearchAssets, (const std::string& searchText));
HUB_EVENT(ShowAssetList, (Words filter, ObjectType dataType));  // the entries of these sub-types
HUB_EVENT(SetBrowserLevel, (int level));
HUB_EVENT(AddToBreadCrumb,
          (const std::string& locationKey, const std::string& label));  // the key's text, else the label
HUB_EVENT(BreadCrumbLink, (int linkId));  // a crumb was pressed: the trail ends there
HUB_EVENT(UpdateBackButton, (int level));
HUB_EVENT_NAMED(onApplyCatalogBrandFilters, Trigger_ApplyCatalogBrandFilters, ());

HUB_EVENT(ClearPreviousObjectSelection, (Object_Type objType));
HUB_EVENT(SetPreviousObjectSelection, (engine::Ref<engine::Component> obj));  // the tile now highlighted
HUB_EVENT(CancelDropObject, ());                        // an item won't be placed after all
HUB_EVENT(ChangeButtonInspectorStatus, (bool status));  // whether the shop still has what is shown

}  // namespace UIEvents

}  // namespace app
