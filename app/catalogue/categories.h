// The catalogue's menus, and whether their entries lead to anything that can be had.
#pragma once

#include <string>
#include <vector>

#include "app/core/settings/category_data.h"
#include "app/ui/events/object_type.h"
#include "engine/time/promise.h"

namespace app {

std::shared_ptr<CategoryData> CategoriesOf(PanelType panel);

std::vector<std::string> WordsOf(const std::string& listed);         // separated by commas
std::vector<std::string> ListWordsOf(const CategoryItemData& item);  // of the list that it opens

// A category does when one of its lists does, at any depth. The answer may need a retailer, and never come.
engine::Promise<bool> HasContents(const CategoryItemData& item, ObjectType type);

}  // namespace app
