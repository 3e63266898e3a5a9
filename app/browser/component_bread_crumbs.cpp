/*
 * Holds the labels on the way from the root to what is shown, and redraws the line after each
 * change. A label's index is both its link and its level, so the back button and the line itself
 * use the same event to go up. LinkClick() shortens the way first and then tells the browser its
 * new level.
 */
#include "app/browser/component_bread_crumbs.h"

#include "app/browser/crumb_line.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/browser_events.h"

namespace app {

void ComponentBreadCrumbs::Build(const std::string& root) {
    crumbs = {root};
    mytext = AddCrumbLine(Owner());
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
    // Ids from outside the present way are ignored.
    if (linkId < 0 || linkId >= static_cast<int>(crumbs.size())) return;
    // The clicked label stays as the last one: link 1 out of four labels leaves two.
    crumbs.resize(static_cast<size_t>(linkId) + 1);
    FillBreadCrumb();
    UIEvents::Trigger_SetBrowserLevel(linkId);
}

void ComponentBreadCrumbs::SetAsSearch(const std::string& searchText) {
    // A search starts from the root, whatever category was open.
    crumbs.resize(1);
    // A table says where the words stand, within the quotation marks of its language.
    std::string found = Localized("AST_02", "Resultados de «{}»");
    // A translation without the placeholder gets one at its end, as replace() below needs a
    // position that exists.
    if (found.find("{}") == std::string::npos) found += " \"{}\"";
    crumbs.push_back(found.replace(found.find("{}"), 2, searchText));
    FillBreadCrumb();
}

void ComponentBreadCrumbs::FillBreadCrumb() {
    ShowCrumbs(*mytext, crumbs);
    // The root alone is level 0, at which the back button is hidden.
    UIEvents::Trigger_UpdateBackButton(static_cast<int>(crumbs.size()) - 1);
}

}  // namespace app
