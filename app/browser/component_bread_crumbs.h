// The way from the catalogue's root to what is shown.
#pragma once

#include "app/ui/panels/panel_component.h"
#include "engine/ui/label.h"

namespace app {

class ComponentBreadCrumbs final : public PanelComponent {
public:
    ComponentBreadCrumbs() : PanelComponent(ComponentType::BREADCRUB) {}

    void Build(const std::string& root);

    std::any CollectData() const override { return crumbs; }
    void Restore(const std::any& data) override;

private:
    void AddCrumb(const std::string& locationKey, const std::string& label);
    void LinkClick(int linkId);
    void SetAsSearch(const std::string& searchText);
    void FillBreadCrumb();

    std::vector<std::string> crumbs;  // one a level of the browser
    engine::Ref<engine::Label> mytext;
};

}  // namespace app
