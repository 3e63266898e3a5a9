/*
 * Lays out a panel's header as one row: back button, title, cross. Build makes the back button
 * even without a way back and merely hides it, so that a subclass can give it an action and show
 * it later. ShowWayBack and SetTitle work on elements that Build makes, so Build has to come
 * first.
 */
#include "app/ui/panels/component_header.h"

#include "app/core/texts/localization_helper.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/panels/panel.h"
#include "app/ui/widgets/way_up.h"

namespace app {

using namespace engine::build;

void ComponentHeader::Build(const std::string& title, const WayBack& wayBack) {
    row = Row(Owner()).FillWidth().Gap(8).Add<ClearOfHints>().Owner();
    // Needs a Panel above with its container already set: the value is copied here and the
    // buttons' actions keep the copy.
    const PanelContainer container = Owner().GetAbove<Panel>()->container;
    backButton = IconButton(*row, "arrow-left", Localized("INF_30", "Volver"));
    backButton->Owner().Add<WayUp>();
    if (wayBack) backButton->onClick.Add(this, [wayBack, container] { (*wayBack)(container, {}); });
    titleLabel = Text(*row, "", engine::type::PanelTitle).FillWidth();
    Piece cross = IconButton(*row, "x", Localized("POP_56", "Cerrar"));
    cross.Get<engine::Button>().onClick.Add(this,
                                            [container] { UIEvents::Trigger_AnimClosePanel(container); });
    ShowWayBack(wayBack);
    SetTitle(title);
    UIEvents::OnChangeHeaderTitle.Add(this, &ComponentHeader::SetTitle);
}

// Its buttons are larger than they look, so they reach into the margin.
void ComponentHeader::ShowWayBack(bool isThere) {
    // With a margin of 20 the buttons begin at 12, with 16 at 8. Without the back button the title
    // stands first and keeps the full margin on the left.
    const float margin = Panel::MARGIN.GetSettingByCurrentPlatform(), outer = margin - 8;
    backButton->Owner().SetActive(isThere);
    Piece(*row).Padding({isThere ? outer : margin, outer, 12, 6});
}

engine::SceneObject& ComponentHeader::PlaceOfTitle() {
    const engine::Insets padding = row->Get<engine::LayoutGroup>()->Padding();
    Piece(*row).Padding({0, padding.right, padding.top, padding.bottom});
    titleLabel->Owner().SetActive(false);
    engine::SceneObject& place = Column(*row, "Place").FillWidth();
    // Index 1 is right after the back button, where the hidden title stood, and before the cross.
    place.SetIndex(1);
    return place;
}

void ComponentHeader::SetTitle(const std::string& title) {
    // An empty title leaves the old one standing. Otherwise the panel's group takes the same name
    // as the label.
    if (title.empty()) return;
    titleLabel->SetText(title);
    Owner().GetAbove<Panel>()->Owner().GetOrAdd<engine::ElementGroup>().SetName(title);
}

}  // namespace app
