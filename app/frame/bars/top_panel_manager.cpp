/*
 * Runs the panels that open from the top bar, the menu and the cart, and carries out what is
 * chosen in the menu. OnCreated registers both panels and listens for menu choices, sharing,
 * screenshots and panel changes; MakeFrame and FitFrame supply the frame and its place. Choices
 * that leave the project pass through Leave or SignOut, which may ask about saving first and hand
 * the next step to SaveAndLoadManager. That step travels inside the SaveRequest, so it can follow
 * the save. The remaining choices open a link, a popup or a full panel, or rebuild the interface
 * in another language.
 */
#include "app/frame/bars/top_panel_manager.h"

#include "app/commerce/panel_buy_cart.h"
#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/location_controller.h"
#include "app/core/utils.h"
#include "app/frame/bars/panel_hamburger.h"
#include "app/frame/bars/screenshot.h"
#include "app/home/current_project.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/layers.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/popups/ask.h"
#include "engine/host.h"
#include "engine/io/url.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;
using engine::Align;

void TopPanelManager::OnCreated() {
    PanelsManager::OnCreated();
    SetPanel<PanelHamburger>(PanelType::HAMBURGER);
    SetPanel<PanelBuyCart>(PanelType::BUY_CART);
    UIEvents::OnHamburgerButtonClick.Add(this, &TopPanelManager::OnHamburgerButtonClick);
    UIEvents::OnShareButtonClicked.Add(this, &TopPanelManager::ShareButton);
    UIEvents::OnTakeScreenshot.Add(this, &ShareScreenshot);
    UIEvents::OnShowHideSideTopPanel.Add(this, [this](bool isVisible) { Owner().SetActive(isVisible); });
    UIEvents::OnPanelShown.Add(this, [this](PanelContainer container, PanelType type) {
        // Without this check, a side panel that closes because the menu opened would report NONE
        // and take the modal state away from the menu just shown.
        if (container != PanelContainer::TOP) return;
        const bool isOpen = type != PanelType::NONE;
        // A top panel and a side panel are not meant to be open together, so opening one here
        // closes those at the side.
        if (isOpen) UIEvents::Trigger_KillSideAnyOpenPanel();
        // The panel lies over the bar of the side panels.
        frame->Owner().GetOrAdd<engine::ElementGroup>().SetModal(isOpen);
    });
}

// The frame sits inside the safe area, while its ground is a separate element that FitFrame can
// stretch beyond it.
Piece TopPanelManager::MakeFrame() {
    Piece place = Element(Owner(), "Place").Stretch();
    place.Add<engine::SafeArea>();
    Piece made = Element(place, "Top panel");
    ground =
        Element(made, "Ground")
            .Box(engine::Theme::Current().white, {0, 0, engine::Color::Clear(), 0, engine::Shadow::Floating});
    return made;
}

// On a phone the cart takes the whole width.
void TopPanelManager::FitFrame(PanelType type) {
    const engine::Insets insets{0, 0, TOP_BAR_HEIGHT.GetSettingByCurrentPlatform(), 0};
    const bool isCart = type == PanelType::BUY_CART;
    const bool isWide = isCart && CurrentPlatform() == BuildPlatform::Mobile;
    // The ground runs past the frame at the right and the bottom, so no gap shows at the screen's
    // edge. Its left side stays with the frame unless the cart fills a phone's width, and its top
    // stays below the bar.
    Piece(ground->Owner()).Stretch({isWide ? BEYOND_SCREEN : 0, BEYOND_SCREEN, 0, BEYOND_SCREEN});
    Piece place(frame->Owner());
    if (isWide) {
        place.Stretch(insets);
    } else {
        place.Dock(Align::Right, isCart ? PanelBuyCart::WIDTH : PanelHamburger::WIDTH, insets);
    }
    // Read after the frame has been stretched or docked, since that decides where it rests when
    // open. Menu and cart differ in width, so this is set again for each.
    SetOpenPosition(frame->AnchoredPosition());
}

// --- The menu ---

void TopPanelManager::OnHamburgerButtonClick(HamburgerItemAction action) {
    using Action = HamburgerItemAction;
    auto& projects = SaveAndLoadManager::Instance();
    // Changing the language rebuilds the interface and opens the menu again by itself, so the
    // closing animation is left out for it.
    if (action != Action::ChangeLanguage) UIEvents::Trigger_AnimClosePanel(PanelContainer::TOP);
    switch (action) {
        case Action::NewProject:
            return Leave(ActionType::newProject);
        case Action::OpenProject:
            return Leave(ActionType::loadProject);
        case Action::SelectDemo:
            return Leave(ActionType::demoProject);
        case Action::OpenProjectByCode:
            return Leave(ActionType::loadProjectByCode);
        case Action::ViewImages:
            return Leave(ActionType::renderGallery);
        case Action::Save:
            return projects.TrySaveScene({});
        case Action::SaveAs:
            // Asks for a name even where the project could be saved under its present one.
            return projects.TrySaveScene({.overRideName = true});
        case Action::Share:
            return ShareButton();
        case Action::Exit:
            return SignOut();
        case Action::Profile:
            return ShowProfile();
        case Action::ChangeLanguage:
            return ChangeLanguage();
        case Action::Help:
            return ShowHelp();
        case Action::About: {
            ClientSettings client;
            ConfigurationInstaller::Instance().InstallSettings(client);
            // The edition's own page comes first, and the general site stands in when none is set.
            const auto& site = ConfigurationInstaller::Instance().GetInstallSettings().WEB_SITE_URL;
            return Utils::OpenURL(
                client.topPanelSettings.aboutUrl.empty() ? site : client.topPanelSettings.aboutUrl);
        }
        case Action::DesignerPanel:
            return ShowUpload();
        // These two do no more than close the menu, which has already happened above.
        case Action::Contact:
        case Action::AdminPanel:
            return;
    }
}

// --- Leaving the project ---

// Where a name is missing, the question for that can be refused just as well.
static void AskToSave(const std::string& message, SaveRequest request) {
    // Somebody who cannot save this project as it stands gets no yes-or-no question: the request
    // goes straight on, asking for a name and carrying the message with it.
    auto& projects = SaveAndLoadManager::Instance();
    if (!projects.CanUserSaveThisProject()) {
        request.overRideName = true;
        request.message = message;
        return projects.TrySaveScene(request);
    }
    const std::string save = Localized("SAV_00", "Guardar");
    // The answer comes later, so the request is captured by value. YES saves, and NO runs
    // OnCancelClicked if there is one. Any other answer does neither, which leaves the project
    // open and unchanged.
    Ask(Confirm{.title = save, .message = message, .yes = save, .no = Localized("PDF_07", "No guardar")})
        .Then([request](Answer answer) {
            if (answer == Answer::YES) SaveAndLoadManager::Instance().TrySaveScene(request);
            if (answer == Answer::NO && request.OnCancelClicked) request.OnCancelClicked();
        });
}

static void AskBeforeLeaving(const std::string& message, ActionType next) {
    // The next step is given twice: in the request, for after a save, and here, for going on
    // without one. GIVEN_UP tells GoOn that the changes were knowingly dropped.
    const auto goOnWithoutSaving = [next] { SaveAndLoadManager::Instance().GoOn(next, Unsaved::GIVEN_UP); };
    AskToSave(message, {.actionType = next, .OnCancelClicked = goOnWithoutSaving});
}

void TopPanelManager::Leave(ActionType next) {
    // With nothing to lose there is no question, and the next step starts at once.
    if (!CurrentProject::Instance().projectHasChanges) return SaveAndLoadManager::Instance().GoOn(next);
    AskBeforeLeaving(Localized("PDF_04", "¿Guardar el proyecto antes de abrir otro?"), next);
}

void TopPanelManager::SignOut() {
    // Unlike Leave, this asks even when the project has no changes.
    AskBeforeLeaving(Localized("PDF_06", "¿Guardar el proyecto antes de cerrar sesión?"), ActionType::logout);
}

// Sharing needs a stored project. With changes the user is asked first, and since the request has
// no OnCancelClicked, refusing simply ends it. Without changes it is saved straight away, with no
// question.
void TopPanelManager::ShareButton() {
    SaveRequest request{.actionType = ActionType::openSharedCode, .shared = true};
    if (CurrentProject::Instance().projectHasChanges)
        return AskToSave(Localized("PDF_05", "Guarda el proyecto para crear su código"), request);
    auto& projects = SaveAndLoadManager::Instance();
    request.overRideName = !projects.CanUserSaveThisProject();  // somebody else's is saved as a copy
    projects.TrySaveScene(request);
}

// --- The user and help ---

void TopPanelManager::ShowProfile() {
    ZelmoraGlobalSettings switches;
    ConfigurationInstaller::Instance().InstallSettings(switches);
    // Where the payment platform is on, the full profile panel replaces the small dialog below.
    if (switches.paymentPlatform)
        return CompletePanelManager::Instance()->OpenPanel(CompletePanelType::UserProfile, true);
    // Copied so that the link opened after the answer carries the same address the dialog showed.
    const std::string email = Session::m_email;
    // The message contains markup, so the address goes through Literal to be shown as plain text.
    Ask(Confirm{.title = Localized("POP_20", "Perfil"),
                .message = Localized("POP_21", "<b> Tu e-mail: </b> ") + "\n" + engine::Literal(email),
                .yes = Localized("POP_523", "Eliminar cuenta"),
                .no = Localized("POP_56", "Cerrar"),
                .destroys = true})
        .Then([email](Answer answer) {
            if (answer != Answer::YES) return;
            const auto& site = ConfigurationInstaller::Instance().GetInstallSettings().WEB_SITE_URL;
            // The site's address must end in a slash for this path to join it. The e-mail is
            // encoded because a plus sign or an ampersand in it would otherwise change the meaning
            // of the query.
            Utils::OpenURL(site + "soporteform/?email=" + engine::UrlEncoded(email) +
                           "&subject=Delete%20Account");
        });
}

void TopPanelManager::ShowHelp() {
    ClientSettings client;
    ConfigurationInstaller::Instance().InstallSettings(client);
    const TopPanelSettings& links = client.topPanelSettings;
    // A help page, if the edition has one, takes the place of the popup with the contact address.
    if (!links.helpUrl.empty()) return Utils::OpenURL(links.helpUrl);
    UIEvents::Trigger_PopupOpen(PopupType::SHARED_CODE, Localized("POP_37", "Soporte técnico"), "",
                                {{}, {}, std::string(links.helpContactEmail)});
}

void TopPanelManager::ShowUpload() {
    ClientSettings client;
    ConfigurationInstaller::Instance().InstallSettings(client);
    // The text ends with an opening bold tag that is closed after the address below, so each
    // translation of UPL_03 has to end the same way.
    const std::string help = Localized("UPL_03",
                                       "Comprueba que cada archivo cumple los requisitos que ves aquí. "
                                       "Si tienes alguna duda, escríbenos a <b>");
    UIEvents::Trigger_PopupOpen(PopupType::MODELER, Localized("UPL_02", "Sube tus productos en 4 pasos"),
                                help + client.topPanelSettings.salesContactEmail + "</b>", {});
}

// The menu has chosen it.
void TopPanelManager::ChangeLanguage() {
    // The texts are renewed first, because the language code stored next is itself one of them,
    // LANG_00. In the other order the old language would be remembered.
    LocationController::Current()->ProcessKnownLocations();
    engine::Host::Current().storage.SetPreference(ConfigurationInstaller::CHOSEN_LANGUAGE,
                                                  Localized("LANG_00", "es"));
    // Comes after the texts and the preference are in place, so that what is rebuilt already uses
    // the new language.
    UIEvents::Trigger_ResetUI();
    // By the new bar's button, once the old one has gone with the keyboard's focus.
    StartRoutine([]() -> engine::Routine {
        // The press is an event, so it needs a bar that is already listening; the wait gives the
        // new one a frame to appear.
        co_await engine::NextFrame();
        UIEvents::Trigger_OnTopPanelButtonClick(TopButtonAction::OpenHamburgerPanel);
    });
}

}  // namespace app
