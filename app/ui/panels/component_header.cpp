#include "app/ui/panels/component_header.h"

#include "app/core/texts/localization_helper.h"
#include "app/ui/panels/panel.h"
#include "app/ui/panels/panel_events.h"

namespace app {

using namespace engine::build;

void ComponentHeader::Build(const std::string& title, const WayBack& wayBack) {
    // Its buttons are larger than they look, so they reach into the margin.
    const float margin = Panel::MARGIN.GetSettingByCurrentPlatform(), outer = margin - 8;
    Piece row = Row(Owner()).FillWidth().Padding({wayBack ? outer : margin, outer, 12, 6}).Gap(8);
    if (wayBack) AddWayBack(row, wayBack);
    titleLabel = Text(row, title, engine::type::PanelTitle).FillWidth();
    Piece cross = IconButton(row, "x", LocalizationHelper::TextOr("POP_56", "Cerrar"));
    cross.Get<engine::Button>().onClick.Add(this, [container = Owner().GetAbove<Panel>()->container] {
        UIEvents::Trigger_AnimClosePanel(container);
    });
    UIEvents::OnChangeHeaderTitle.Add(this, &ComponentHeader::SetTitle);
}

void ComponentHeader::AddWayBack(engine::SceneObject& row, WayBack wayBack) {
    Piece back = IconButton(row, "arrow-left", LocalizationHelper::TextOr("INF_30", "Volver"));
    back.Get<engine::Button>().onClick.Add(
        this, [wayBack, container = Owner().GetAbove<Panel>()->container] { (*wayBack)(container, {}); });
}

void ComponentHeader::SetTitle(const std::string& title) {
    if (!title.empty()) titleLabel->SetText(title);
}

}  // namespace app
