/*
 * Shows the way to a panel as a line of links back.
 */
#include "app/browser/materials/surface_panel.h"

#include "app/browser/crumb_line.h"
#include "app/ui/events/panel_events.h"

namespace app {

void SurfacePanel::AddWayBack(engine::SceneObject& place, const std::vector<std::string>& way) {
    engine::Label& line = AddCrumbLine(place);
    ShowCrumbs(line, way);
    // The way must not be empty. Of three crumbs, link 0 goes back twice and link 2 not at all.
    line.onLink.Add(&line, [last = way.size() - 1](const std::string& link) {
        for (size_t level = last; level > std::stoul(link); --level)
            UIEvents::Trigger_OpenPreviousInternalPanel(PanelContainer::SIDE, {});
    });
}

}  // namespace app
