// Finds products by what people type.
#pragma once

#include "app/ui/panels/panel_component.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

namespace app {

class ComponentSearch final : public PanelComponent {
public:
    static constexpr size_t MIN_TEXTLENGTH_SEARCH = 4;  // letters

    ComponentSearch() : PanelComponent(ComponentType::SEARCH) {}

    void Build(const std::string& placeholder);

    std::any CollectData() const override;
    void Restore(const std::any& data) override;

private:
    void DoSearch(const std::string& searchText);

    engine::Ref<engine::InputField> inputSearch;
    engine::Ref<engine::Button> searchButton;
};

}  // namespace app
