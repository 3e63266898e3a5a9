// The button that opens the list of brands. What is chosen there counts from then on, for the whole run; what
// is already in sight follows when the list closes, which it also does when people go on.
#pragma once

#include <set>

#include "engine/ui/build.h"

namespace app {

class FiltersToggleController final : public engine::Component {
public:
    // On the button; the list opens in `place`. Without any brands there is no button.
    void Build(engine::SceneObject& place);

    std::set<std::string> GetSelectedFilterBrands() const;  // ids in lower case

private:
    void AddBrands(engine::SceneObject& list);
    void SetAll(bool isOn);
    void ShowList(bool isShown);
    void OnCloseFiltersPanel();

    engine::Ref<engine::SceneObject> brandList;
    std::vector<std::pair<engine::Ref<engine::Toggle>, std::string>> brandToggles;
    std::set<std::string> inSight;  // the choice that counted when the list was opened
};

}  // namespace app
