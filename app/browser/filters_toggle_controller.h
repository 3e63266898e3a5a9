// The button that opens the list of brands. What is chosen there counts when it closes, and stays chosen for
// the whole run.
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
    void OnCloseFiltersPanel();
    void ShowWhetherFiltered();

    engine::Ref<engine::SceneObject> brandList;
    std::vector<std::pair<engine::Ref<engine::Toggle>, std::string>> brandToggles;
};

}  // namespace app
