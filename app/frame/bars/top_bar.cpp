/*
 * Builds the top bar from the edition's style and turns presses of its buttons into actions.
 * OnCreated lays out logos, title and buttons, then subscribes to the events that keep them
 * current. A click is raised as an event carrying its action, and OnTopPanelButton decides what
 * that means: undo and redo go to EditionManager, the menu and the cart open or close a panel, the
 * rest becomes further events. Which panel is open is learned from OnPanelShown, not from the
 * click. The cart is optional, so its reference may be empty, while the menu, undo and redo
 * buttons are made every time.
 */
#include "app/frame/bars/top_bar.h"

#include "app/commands/job_manager.h"
#include "app/commerce/buy_cart.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/edition_color.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/frame/bars/project_title.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/layers.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

TopBarComponent& TopBarComponent::Make(engine::SceneObject& bars) {
    const float height = TOP_BAR_HEIGHT.GetSettingByCurrentPlatform();
    Piece bar = Element(bars, "Top bar").Dock(Align::Top, height);
    bar.Add<CoversView>().from = ScreenEdge::Top;
    return bar.Add<TopBarComponent>();
}

void TopBarComponent::OnCreated() {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    Piece bar(Owner());
    bar.Add<engine::ElementGroup>().SetName(Localized("BAR_32", "Proyecto"));
    // The ground runs past the bar at the left, right and top, and keeps its lower edge, with the
    // line on it, where the bar ends. It stands outside the group so that it takes no place among
    // the logos and buttons.
    Element(bar, "Ground")
        .Stretch({BEYOND_SCREEN, BEYOND_SCREEN, BEYOND_SCREEN, 0})
        .OutsideGroup()
        .Box(style->navbarColor)
        .Edge(Align::Bottom);
    bar.InRow().Gap(isPhone ? 8.f : 16.f);
    bar.Padding({isPhone ? 14.f : 24.f, isPhone ? 4.f : 16.f, 0, 0}).Align(Align::Left);
    AddLogos(bar);
    if (isPhone) {
        // On larger screens the title fills the free width and so pushes the buttons to the right.
        // A phone shows no title, and this space does that work.
        Space(bar);
    } else {
        ProjectTitle::Make(bar);
    }
    buttons = Row(bar, "Buttons").Gap(isPhone ? 0.f : 4.f);
    buttons->Add<ClearOfHints>();

    undo = AddButton(TopButtonAction::Undo, "arrow-u-up-left", Localized("BAR_00", "Deshacer"));
    redo = AddButton(TopButtonAction::Redo, "arrow-u-up-right", Localized("BAR_01", "Rehacer"));
    if (!isPhone) {
        Element(Row(*buttons).Padding({8, 0}), "Line").Size(1, 24).Box(Theme::Current().line);
        AddButton(TopButtonAction::ScreenShot, "camera", Localized("BAR_02", "Captura de pantalla"));
    }
    AddButton(TopButtonAction::Share, "share-network", Localized("BAR_03", "Compartir"));
    if (ConfigurationInstaller::Instance().GetBudgetCart()) AddCart();
    menu = AddButton(TopButtonAction::OpenHamburgerPanel, "list", Localized("BAR_04", "Menú"));

    // These listeners are tied to this component, and the bar is made anew when the language
    // changes, so whatever a fresh bar must know has to be fetched or handed to it.
    UIEvents::OnTopPanelButton.Add(this, &TopBarComponent::OnTopPanelButton);
    UIEvents::OnShowHideTopPanel.Add(this, [this](bool isVisible) { Owner().SetActive(isVisible); });
    UIEvents::OnShowHideTopButtonPanel.Add(this, [this](bool isVisible) { buttons->SetActive(isVisible); });
    UIEvents::OnPanelShown.Add(this, &TopBarComponent::OnPanelShown);
    JobManager::Instance()->onHistoryChanged.Add(this, &TopBarComponent::ShowHistory);
    // The listener hears of later changes alone. A bar rebuilt in the middle of editing needs the
    // present history at once.
    ShowHistory();
}

void TopBarComponent::AddLogos(Piece bar) {
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    const auto builtIn = ConfigurationInstaller::Instance().GetDefaultApplicationStyle();
    // In the narrowest windows the buttons need all the room.
    constexpr float WITH_LOGO = 360;
    // The limit itself still has room: at 360 the logo is shown, at 359 neither logo nor brand is.
    if (engine::Host::Current().display.Shape().size.x < WITH_LOGO) return;
    auto logo = style->zelmoraLogo.ToSprite();
    // An edition without a logo of its own gets the one from the default style.
    PictureOf(bar, logo ? logo : builtIn->zelmoraLogo.ToSprite(), 110, 26);
    auto brand = style->brandLogo.ToSprite();
    // Leaving here also skips the dividing line, which would otherwise stand beside nothing.
    if (!brand || isPhone) return;
    Element(bar, "Line").Size(1, 28).Box(Theme::Current().line);
    PictureOf(bar, std::move(brand), 96, 28);
}

engine::Button& TopBarComponent::AddButton(TopButtonAction action, const char* icon,
                                           const std::string& name) {
    engine::ControlLook look = Theme::Current().Quiet();
    look.content->normal =
        ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>()->navbarButtonsColor;
    auto& button = IconButton(*buttons, icon, name, look).Get<engine::Button>();
    // Raised as an event rather than handled here, so other code can press a button without
    // holding it, as ChangeLanguage does to open the menu again.
    button.onClick.Add(this, [action] { UIEvents::Trigger_OnTopPanelButtonClick(action); });
    return button;
}

// How many products are in it stands on its corner.
void TopBarComponent::AddCart() {
    // The name is left empty because ShowCartNumber below sets it, together with the count.
    cart = AddButton(TopButtonAction::OpenBuyCartPanel, "shopping-cart-simple", "");
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    if (auto ownIcon = style->budgetCartICon.ToSprite()) {
        // The standard icon is switched off, not removed, and the edition's picture is laid over
        // the middle of the button.
        cart->Owner().GetBelow<engine::Icon>()->Owner().SetActive(false);
        PictureOf(cart->Owner(), std::move(ownIcon), 24, 24).Pin(Align::Center);
    }
    Piece badge = Row(cart->Owner(), "Number").Pin(Align::TopRight).Height(20).Padding({6, 0});
    badge.Box(EditionColor(ApplicationColor::CorporativeColor), {10});
    cartCount = Text(badge, "", {11, 20, 800}).Tint(Theme::Current().white);
    // Gives the button its name and hides the badge until a real number arrives.
    ShowCartNumber(0);
    UIEvents::OnUpdateBuyCartIconToNumber.Add(this, &TopBarComponent::ShowCartNumber);
    BuyCart::Instance().onLeftOut.Add(
        this, [] { HintPopupController::Instance()->SetHintPopupLocationTextForALimitedTime("CAR_15", 4); });
    // Asked for after ShowCartNumber has been subscribed, or a number sent in reply would be
    // missed.
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

// With the built-in texts, 3 shows the badge and names the button "Carrito: 3", while 0 hides the
// badge and leaves "Carrito". Since the count is part of the name, it has to be renewed with each
// number.
void TopBarComponent::ShowCartNumber(int number) {
    const std::string text = std::to_string(number);
    cartCount->SetText(text);
    cartCount->Owner().Parent()->SetActive(number > 0);
    cart->SetName(Localized("CAR_00", "Carrito") + (number > 0 ? ": " + text : ""));
}

// --- What the buttons do ---

void TopBarComponent::OnTopPanelButton(TopButtonAction action) {
    switch (action) {
        case TopButtonAction::ScreenShot:
            return UIEvents::Trigger_TakeScreenshot();
        case TopButtonAction::OpenHamburgerPanel:
            menu->Select();  // the keyboard comes back here from the panel
            return OpenOrClose(PanelType::HAMBURGER);
        case TopButtonAction::OpenBuyCartPanel:
            return OpenOrClose(PanelType::BUY_CART);
        case TopButtonAction::Undo:
            return EditionManager::Instance()->Undo();
        case TopButtonAction::Redo:
            return EditionManager::Instance()->Redo();
        case TopButtonAction::Share:
            return UIEvents::Trigger_ShareButtonCLicked();
        // No button of this bar carries this action, so nothing happens.
        case TopButtonAction::FullScreen:
            return;
    }
}

// With the cart open, pressing the cart closes it, while pressing the menu asks for the menu panel
// instead. currentType is not touched here; it follows once the panel reports itself.
void TopBarComponent::OpenOrClose(PanelType type) {
    if (currentType == type) return UIEvents::Trigger_AnimClosePanel(PanelContainer::TOP);
    UIEvents::Trigger_OpenPanel(PanelContainer::TOP, type, {});
}

// Called by the event and also directly by ToolsBarManager, which tells a rebuilt bar what is
// already open. NONE clears the mark on both buttons.
void TopBarComponent::OnPanelShown(PanelContainer container, PanelType type) {
    if (container != PanelContainer::TOP) return;
    currentType = type;
    menu->SetChosen(type == PanelType::HAMBURGER);
    // There is no cart button when the configuration had no budget cart as the bar was made.
    if (cart) cart->SetChosen(type == PanelType::BUY_CART);
}

void TopBarComponent::ShowHistory() {
    undo->SetInteractable(!JobManager::Instance()->GetUndoActions().empty());
    redo->SetInteractable(!JobManager::Instance()->GetRedoActions().empty());
}

}  // namespace app
