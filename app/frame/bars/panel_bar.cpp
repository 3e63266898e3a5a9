/*
 * Offers a button for each side panel in its table and shows which panel is open, as a column
 * beside the home or a row below it. A tap only raises OnPanelBarToggleClick, whose handler asks
 * for a panel to open or close. The bar's idea of the open panel, currentType, changes in
 * OnPanelShown alone, so it follows the side container and not the tap. Dock arranges the same
 * buttons for either edge and may run again at any time, once OnCreated has made the ground, the
 * edge and the buttons.
 */
#include "app/frame/bars/panel_bar.h"

#include <algorithm>

#include "app/core/broker_event_manager.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/layers.h"

namespace app {

using namespace engine::build;
using engine::Align;

namespace {

// In their order.
struct Entry {
    ButtonPanelType button;
    PanelType panel;
    const char *icon, *key, *name;
};
// Buttons, the panels they open and their marks are all looked up here, so a new line is enough
// for a new button. The first one is also selected when the editor mode comes on.
constexpr Entry ENTRIES[] = {
    {ButtonPanelType::Build, PanelType::BUILD, "wall", "BAR_10", "Construir"},
    {ButtonPanelType::Constructive_Elements, PanelType::CONSTRUCTIVE_ELEMENTS, "door", "BAR_11", "Elementos"},
    {ButtonPanelType::Assets, PanelType::ASSETS, "couch", "BAR_12", "Catálogo"},
    {ButtonPanelType::Environment, PanelType::ENVIRONMENT, "sun-horizon", "BAR_13", "Ambiente"},
    {ButtonPanelType::Ruler, PanelType::RULER, "ruler", "BAR_14", "Medir"},
};

ButtonPanelType ButtonOf(PanelType panel) {
    for (const Entry& entry : ENTRIES) {
        if (entry.panel == panel) return entry.button;
    }
    // For no panel, and for those without a button here, such as RENDER. Mark then leaves every
    // button unmarked.
    return ButtonPanelType::None;
}

}  // namespace

PanelBarComponent& PanelBarComponent::Make(engine::SceneObject& bars) {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece bar = Element(bars, "Panel bar");
    // The bar carries both a column and a row layout from the start. Dock enables exactly one of
    // them, so turning a phone needs no new buttons.
    bar.Add<engine::ColumnLayout>()
        .SetPadding(isPhone ? engine::Insets{4} : engine::Insets{4, 10})
        .SetSpacing(isPhone ? 0.f : 4.f)
        .SetAlignment(Align::Top);
    bar.Add<engine::RowLayout>().SetPadding(4);
    bar.Add<CoversView>();
    return bar.Add<PanelBarComponent>();
}

void PanelBarComponent::Dock() {
    const bool isBelow = IsUprightPhone();
    const float thickness = THICKNESS.GetSettingByCurrentPlatform();
    const float top = TOP_BAR_HEIGHT.GetSettingByCurrentPlatform();
    Piece bar(Owner());
    // Beside the home the bar begins under the top bar; below it, it takes the whole width.
    isBelow ? bar.Dock(Align::Bottom, thickness) : bar.Dock(Align::Right, thickness, {0, 0, top, 0});
    bar.Get<engine::RowLayout>().SetEnabled(isBelow);
    bar.Get<engine::ColumnLayout>().SetEnabled(!isBelow);
    bar.Get<CoversView>().from = isBelow ? ScreenEdge::Bottom : ScreenEdge::Right;
    // The line lies on the side that faces the home: the top of a bar below it, the left of one
    // beside it.
    Piece(edge->Owner()).Dock(isBelow ? Align::Top : Align::Left, 1);
    // The zeros are the top and, beside the home, the left, where the ground has to end with the
    // bar. On the outer sides it runs on past the screen, so that no gap shows between bar and
    // edge.
    Piece(ground->Owner()).Stretch({isBelow ? BEYOND_SCREEN : 0, BEYOND_SCREEN, 0, BEYOND_SCREEN});

    // A page that is much enlarged has room for the icons alone, and a phone on its side for none while its
    // keyboard is open.
    constexpr float ROOM_FOR_WORDS = 230, ROOM_FOR_ICONS = 128;
    const float room = engine::Host::Current().display.Shape().size.y - top;
    // A room of 200 shows icons without words, and one of 100 shows neither. An upright phone
    // keeps its icons however little is left.
    const bool hasWords = room >= ROOM_FOR_WORDS, hasIcons = isBelow || room >= ROOM_FOR_ICONS;
    for (const auto& [type, button] : toggleList) {
        button->Owner().SetActive(hasIcons);
        // Words hidden by an earlier call must be found too, or they would never return when there
        // is room again.
        auto* word = button->Owner().GetBelow<engine::Label>(engine::Inactive::Include);
        if (word) word->Owner().SetActive(hasWords);
    }
}

void PanelBarComponent::OnCreated() {
    const auto& theme = engine::Theme::Current();
    // Outside the group, so that the layouts don't give the background a place among the buttons.
    ground = Element(Owner(), "Ground").OutsideGroup().Box(theme.white);
    Owner().Add<engine::ElementGroup>().SetName(Localized("BAR_30", "Herramientas"));
    edge = Element(ground->Owner(), "Edge").Box(theme.line);
    // Phones do without it: there, a second tap on a panel's button closes the panel.
    if (CurrentPlatform() != BuildPlatform::Mobile) AddButton(ButtonPanelType::OpenClose, "", "");
    for (const Entry& entry : ENTRIES) AddButton(entry.button, entry.icon, Localized(entry.key, entry.name));
    // Needs the ground, the edge and all the buttons, so it can't come earlier.
    Dock();
    // Begins as if no panel were open. Whoever makes a bar while one is open has to call
    // OnPanelShown afterwards.
    OnPanelShown(PanelContainer::SIDE, PanelType::NONE);

    // Whoever has begun a home by key goes on here, and not at what would undo it.
    BrokerEventManager::editorModeOnEvent.Add(this, [this] { toggleList.at(ENTRIES[0].button)->Select(); });
    UIEvents::OnPanelBarToggleClick.Add(this, &PanelBarComponent::OnPanelBarToggleClick);
    UIEvents::OnPanelShown.Add(this, &PanelBarComponent::OnPanelShown);
    UIEvents::OnSetOffBarToggle.Add(this, [this] { Mark(ButtonPanelType::None); });
    UIEvents::OnSetCorrectSideButton.Add(this, &PanelBarComponent::Mark);
    UIEvents::OnShowHidePanelBar.Add(this, [this](bool isVisible) { Owner().SetActive(isVisible); });
    UIEvents::OnSetPanelBarButtonInteractable.Add(this, [this](bool isInteractable) {
        for (const auto& [type, button] : toggleList) button->SetInteractable(isInteractable);
    });
}

engine::Button& PanelBarComponent::AddButton(ButtonPanelType type, const char* icon,
                                             const std::string& name) {
    const bool isOpenClose = type == ButtonPanelType::OpenClose;
    // The button that opens and closes gets its icon and name from OnPanelShown, whatever is
    // passed in here.
    Piece piece = isOpenClose ? IconButton(Owner(), icon, name).Size(64, 44)
                              : BarButton(Owner(), icon, name).Called(name);
    if (CurrentPlatform() == BuildPlatform::Mobile) piece.Fill();
    auto& button = piece.Get<engine::Button>();
    button.onClick.Add(this, [type] { UIEvents::Trigger_OnPanelBarToggleClick(type, true); });
    toggleList[type] = button;
    return button;
}

void PanelBarComponent::OnPanelBarToggleClick(ButtonPanelType type, bool) {
    if (type == ButtonPanelType::OpenClose) return OpenOrClose();
    const auto* entry = std::find_if(std::begin(ENTRIES), std::end(ENTRIES),
                                     [type](const Entry& one) { return one.button == type; });
    // A type without an entry, such as None, opens nothing.
    if (entry == std::end(ENTRIES)) return;
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    if (isPhone && currentType == entry->panel) return UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    UIEvents::Trigger_SetPanelStatus(nullptr);
    // Editing is brought to rest before the panel is asked for.
    EditionManager::Instance()->SetIdleState();
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, entry->panel, {});
}

void PanelBarComponent::OpenOrClose() {
    if (currentType != PanelType::NONE) return UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    // The panel that was closed comes back; without any, the container asks for the first one.
    const auto reopen = [](PanelType) { UIEvents::Trigger_AnimOpenPanel(PanelContainer::SIDE); };
    // Listens only for the length of this one request, so the answer has to come before the
    // trigger returns. If the handler stayed, an answer to somebody else's request would open the
    // panel as well.
    UIEvents::OnCurrentPanelResponse.Add(this, reopen);
    UIEvents::Trigger_GetCurrentPanel();
    UIEvents::OnCurrentPanelResponse.RemoveAll(this);
}

void PanelBarComponent::OnPanelShown(PanelContainer container, PanelType type) {
    if (container != PanelContainer::SIDE) return;
    currentType = type;
    Mark(ButtonOf(type));
    const auto found = toggleList.find(ButtonPanelType::OpenClose);
    // On a phone there is no such button, and the marks are all there is to do.
    if (found == toggleList.end()) return;
    const bool isOpen = type != PanelType::NONE;
    // Panels open while the bar is hidden, too.
    found->second->Owner()
        .GetBelow<engine::Icon>(engine::Inactive::Include)
        ->SetName(isOpen ? "caret-double-right" : "caret-double-left");
    // The name tells what the next tap will do, so it changes along with the arrow.
    found->second->SetName(isOpen ? Localized("BAR_16", "Cerrar panel") : Localized("BAR_15", "Abrir panel"));
}

void PanelBarComponent::Mark(ButtonPanelType type) {
    for (const auto& [buttonType, button] : toggleList) {
        // The button that opens and closes is never chosen, even when its own type is passed in,
        // because it stands for no panel.
        button->SetChosen(buttonType == type && type != ButtonPanelType::OpenClose);
    }
}

}  // namespace app
