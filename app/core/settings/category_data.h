// The catalogue's menu: a tree of categories.
#pragma once

#include <memory>
#include <vector>

#include "app/core/settings/panel_container.h"
#include "app/core/settings/panel_type.h"
#include "app/core/settings/remote_configuration.h"
#include "engine/io/record.h"

namespace app {

enum class CategoryAction {
    ASSET_LIST,       // opens the catalogue list of the sub-types in `action`
    SUBCATEGORY,      // shows `subCategory`
    OPEN_PANEL,       // opens `panelType` in `panelContainer`
    TOGGLE,           // switches an editing option on
    VEXA_ASSET_LIST,  // opens the built-in objects of the sub-types in `filter`
};

struct CategoryData;

struct CategoryItemData {
    engine::OptionalText locationKey, label;  // the label counts where the key has no text
    engine::OptionalText icon;
    CategoryAction actionType = CategoryAction::ASSET_LIST;
    std::shared_ptr<CategoryData> subCategory;
    engine::OptionalText action, filter;  // sub-type words, separated by commas
    PanelContainer panelContainer = PanelContainer::SIDE;
    PanelType panelType = PanelType::ASSETS;
    engine::OptionalText panelArgs;

    ZELMORA_RECORD(CategoryItemData, locationKey, label, icon, actionType, subCategory, action, filter,
                   panelContainer, panelType, panelArgs)
};

struct CategoryData : IRemoteConfiguration {
    std::vector<CategoryItemData> items;

    ZELMORA_RECORD(CategoryData, items)
};

}  // namespace app
