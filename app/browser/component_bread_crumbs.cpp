#include "app/browser/component_bread_crumbs.h"

#include <fmt/format.h>

#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/browser_events.h"
#include "engine/ui/build.h"

namespace app {

using namespace engine::build;

void ComponentBreadCrumbs::Build(const std::string& root) {
    crumbs = {root};
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece text = Text(Owner(), "", isPhone ? engine::TextStyle{15, 20, 700} : engine::TextStyle{13, 18, 400});
    if (!isPhone) text.Tint(engine::Theme::Current().secondary);
    mytext = text.FillWidth();
    mytext->SetOverflow(engine::Overflow::Ellipsis);
    mytext->onLink.Add(this,
                       [](const std::string& link) { UIEvents::Trigger_BreadCrumbLink(std::stoi(link)); });
    FillBreadCrumb();

    UIEvents::OnAddToBreadCrumb.Add(this, &ComponentBreadCrumbs::AddCrumb);
    UIEvents::OnBreadCrumbLink.Add(this, &ComponentBreadCrumbs::LinkClick);
    UIEvents::OnSearchAssets.Add(this, &ComponentBreadCrumbs::SetAsSearch);
}

void ComponentBreadCrumbs::Restore(const std::any& data) {
    crumbs = std::any_cast<const std::vector<std::string>&>(data);
    FillBreadCrumb();
}

void ComponentBreadCrumbs::AddCrumb(const std::string& locationKey, const std::string& label) {
    crumbs.push_back(Localized(locationKey, label));
    FillBreadCrumb();
}

void ComponentBreadCrumbs::LinkClick(int linkId) {
    if (linkId < 0 || linkId >= static_cast<int>(crumbs.size())) return;
    crumbs.resize(static_cast<size_t>(linkId) + 1);
    FillBreadCrumb();
    UIEvents::Trigger_SetBrowserLevel(linkId);
}

void ComponentBreadCrumbs::SetAsSearch(const std::string& searchText) {
    crumbs.resize(1);
    // A table says where the words stand, within the quotation marks of its language.
    std::string found = Localized("AST_02", "Resultados de «{}»");
    if (found.find("{}") == std::string::npos) found += " \"{}\"";
    crumbs.push_back(found.replace(found.find("{}"), 2, searchText));
    FillBreadCrumb();
}

void ComponentBreadCrumbs::FillBreadCrumb() {
    std::string line;
    for (size_t i = 0; i + 1 < crumbs.size() && CurrentPlatform() != BuildPlatform::Mobile; ++i)
        line += fmt::format("<link={}><b>{}</b></link> / ", i, engine::Literal(crumbs[i]));
    mytext->SetMarkup(line + engine::Literal(crumbs.back()));
    UIEvents::Trigger_UpdateBackButton(static_cast<int>(crumbs.size()) - 1);
}

}  // namespace app
