/*
 * Lays out the sign-in form, checks what was typed and hands it to the network events. Build makes
 * the widgets with blank texts, which Populate and SetLocaleTexts then fill. LoginPreCheck lets
 * DoLogin run when FirstComplaint finds nothing; DoLogin subscribes to two shared events and
 * triggers the sign-in. Either EndLogin or ShowError takes the answer, and both unsubscribe first.
 */
#include "app/net/accounts/login_popup.h"

#include <algorithm>

#include "app/catalogue/assets/memory_usage.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/location_controller.h"
#include "app/core/texts/regex_helper.h"
#include "app/net/accounts/credentials.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/widgets/data_block.h"
#include "app/ui/widgets/menu_logo.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::FieldKind;
using engine::Theme;

// --- The page ---

void LoginPopup::Build() {
    Piece form = MakeSignInPage(Owner());
    Piece slogan = Row(AddHeading(form)).Padding({0, 0, 36, 0});
    title = Text(slogan, "", engine::type::PageTitle);

    // Captions stay blank here, since SetLocaleTexts writes them. The caption comes back through
    // the reference, the field as the result.
    const auto addField = [&form](engine::Ref<engine::Label>& caption, FieldKind kind) {
        Piece block = Column(form).FillWidth().Gap(6).Padding({0, 0, 20, 0});
        caption = Text(block, "", engine::type::Strong);
        return Field(block, "", kind);
    };
    email = addField(emailTitle, FieldKind::Email);
    Piece passwordField = addField(passwordTitle, FieldKind::Password);
    password = passwordField;
    password->SetPadding({12, 44, 0, 0});
    // The eye lies inside the field, pinned to its right end; the field's padding keeps the typed
    // text from running under it.
    Piece eye = IconButton(passwordField, "eye", "").Pin(Align::Right);
    showPassword = eye;
    eye.Get<engine::Icon>().SetColor(Theme::Current().secondary);
    errorText = ErrorLine::Make(form);

    Piece options = Row(form).FillWidth().Gap(6).Padding({0, 0, 10, 0});
    Piece remember = Checkbox(options, " ");
    rememberMe = remember;
    rememberMe->SetOn(true);
    rememberMeText = remember;
    Space(options);
    Piece forgotPass = LinkButton(options, "");
    forgotPassText = forgotPass;

    Piece enter = Row(form).FillWidth().Padding({0, 0, 16, 28});
    OKButton = TextButton(enter, "", Theme::Current().Primary()).FillWidth().Height(48);
    // Kept apart from the button because Populate changes the caption with the caller's argument.
    OKLabel = OKButton->Owner().GetBelow<engine::Label>();
    OKLabel->SetFontSize(15);

    Divider(form);
    Piece registration = Row(form).Gap(8).Padding({0, 0, 16, 0});
    goRegisterText = Text(registration, "").Tint(Theme::Current().secondary);
    Piece goRegister = LinkButton(registration, "");
    registerText = goRegister;

    // The eye comes after the checkbox although it lies in the password field, so Tab goes from
    // the password to the checkbox first.
    LinkTabOrder({email, password, rememberMe, showPassword, forgotPass, OKButton, goRegister});
    showPassword->onClick.Add(this, &LoginPopup::OnShowPassword);
    forgotPass.Get<engine::Button>().onClick.Add(this, &LoginPopup::OpenPasswordRequest);
    goRegister.Get<engine::Button>().onClick.Add(this, &LoginPopup::OpenRegisterPopup);
    if (auto* texts = LocationController::Current())
        texts->OnProcessLocations.Add(this, &LoginPopup::SetLocaleTexts);
}

// Indexes 0 and 1 hold title and message, so this page's own arguments begin at 2. The
// registration form, for instance, sends "Entrar", an empty reason, the e-mail and what was left
// unsent, which land at 2, 3, 4 and 5.
void LoginPopup::Populate(const Options& args) {
    SetLocaleTexts();
    // SetLocaleTexts leaves this label alone, so a caption from the caller survives when the texts
    // are written again.
    OKLabel->SetText(OptionAt<std::string>(args, 2, Localized("LOG_12", "Entrar")));
    errorText->Show({OptionAt<std::string>(args, 3)});
    email->SetText(OptionAt<std::string>(args, 4));
    registration = OptionAt<UnsentRegistration>(args, 5);
}

void LoginPopup::SetLocaleTexts() {
    title->SetText(Localized("LOG_14", "Tu casa, a escala\ny con muebles reales"));
    emailTitle->SetText(Localized("LOG_01", "E-mail"));
    // The caption doubles as the field's name, by which the tests find and recognise it.
    email->SetPlaceholder(Localized("LOG_02", "tu@correo.com")).SetName(emailTitle->Text());
    passwordTitle->SetText(Localized("LOG_03", "Contraseña"));
    password->SetPlaceholder(Localized("LOG_04", "Tu contraseña")).SetName(passwordTitle->Text());
    rememberMeText->SetText(Localized("LOG_05", "Recordarme"));
    forgotPassText->SetText(Localized("LOG_06", "¿Has olvidado tu contraseña?"));
    goRegisterText->SetText(Localized("LOG_07", "¿Aún no tienes cuenta?"));
    registerText->SetText(Localized("LOG_13", "Regístrate"));
    // Read from the field rather than kept in a flag: the name tells what the next press does, in
    // whichever state the field is.
    const bool isMasked = password->Kind() == FieldKind::Password;
    showPassword->SetName(isMasked ? Localized("LOG_15", "Mostrar contraseña")
                                   : Localized("LOG_16", "Ocultar contraseña"));
}

void LoginPopup::OnShowPassword() {
    // Read before SetKind changes it: the icon below needs the old state, while SetLocaleTexts
    // reads the new one and so has to come last.
    const bool isMasked = password->Kind() == FieldKind::Password;
    password->SetKind(isMasked ? FieldKind::ShownPassword : FieldKind::Password);
    showPassword->Owner().GetBelow<engine::Icon>()->SetName(isMasked ? "eye-slash" : "eye");
    SetLocaleTexts();
}

// --- What may be sent ---

void LoginPopup::LoginPreCheck() {
    // The complaint goes to errorText even when it is empty, to take the place of the one from the
    // attempt before.
    const Complaint complaint = FirstComplaint();
    errorText->Show(complaint);
    if (complaint.text.empty()) DoLogin();
}

// The first failing check wins: with both fields blank, the e-mail alone is complained about. A
// domain that the edition doesn't list gets the same words as a malformed address.
Complaint LoginPopup::FirstComplaint() const {
    const Complaint wrongEmail{Localized("LOG_09", "Este e-mail no parece correcto."), email};
    const std::string address = TypedEmail(*email);
    if (address.empty()) return {Localized("LOG_08", "Escribe tu e-mail."), email};
    if (!RegexHelper::CheckEmailFormat(address)) return wrongEmail;
    if (password->Text().empty()) return {Localized("LOG_10", "Escribe tu contraseña."), password};
    if (!CheckValidDomain(address)) return wrongEmail;
    return {};
}

bool LoginPopup::CheckValidDomain(const std::string& email) {
    const auto& allowed = ConfigurationInstaller::Instance().AccountGateway().whitelistedDomains;
    if (allowed.empty()) return true;
    const size_t at = email.find('@');
    if (at == std::string::npos || at == 0) return false;
    const std::string domain = email.substr(at);
    return std::any_of(allowed.begin(), allowed.end(),
                       [&domain](const std::string& one) { return one == domain; });
}

// --- Signing in ---

void LoginPopup::DoLogin() {
    // Stays off until ShowError turns it on again, so a second press can't send another request
    // meanwhile. Both handlers are added before the trigger, so that even an immediate answer
    // finds them.
    OKButton->SetInteractable(false);
    NetworkEvents::OnNetProcessFinish.Add(this, &LoginPopup::EndLogin);
    NetworkEvents::OnDropError.Add(this, &LoginPopup::ShowError);
    NetworkEvents::Trigger_SignIn(TypedEmail(*email), password->Text());
}

// Must undo exactly what DoLogin adds. The events are shared with other network work, which a
// handler left behind would take for its own.
void LoginPopup::StopListening() {
    NetworkEvents::OnNetProcessFinish.Remove(this, &LoginPopup::EndLogin);
    NetworkEvents::OnDropError.Remove(this, &LoginPopup::ShowError);
}

void LoginPopup::ShowError(const std::string& message) {
    StopListening();
    // The button is selected first; after wrong credentials the complaint then moves the selection
    // to the password. Which case it is depends on comparing texts, so whoever raises the error
    // has to use WrongCredentialsText.
    OKButton->SetInteractable(true).Select();
    UIEvents::Trigger_HideLoading();
    // Other messages say nothing about what was typed.
    errorText->Show({message, message == WrongCredentialsText() ? password : nullptr});
}

void LoginPopup::EndLogin(NetProcess process) {
    // The event also reports other processes; their end leaves the handlers in place for the
    // sign-in still under way.
    if (process != NetProcess::LOGIN) return;
    StopListening();
    // Before anything that takes time: the page may be closed at any moment. Whoever was remembered before
    // must not be signed in again in place of this one.
    rememberMe->IsOn() ? CredentialsData{TypedEmail(*email), password->Text()}.Remember()
                       : CredentialsData::Forget();
    UIEvents::Trigger_PopupKill(PopupType::LOGIN);
    MemoryUsage::Instance().ReleaseUnusedResourcesFromMemory(false);
}

// --- Elsewhere ---

void LoginPopup::OpenRegisterPopup() {
    UIEvents::Trigger_PopupKill(PopupType::LOGIN);
    // Hands back, at index 3, the registration that Populate received, so people who switch
    // between the two pages don't have to type it again.
    UIEvents::Trigger_PopupOpen(PopupType::REGISTER, "", "", {Localized("LOG_12", "Entrar"), registration});
}

void LoginPopup::OpenPasswordRequest() {
    // The path is appended as it is, so the configured address has to end in a slash.
    const auto& site = ConfigurationInstaller::Instance().GetInstallSettings().WEB_SITE_URL;
    engine::Host::Current().device.OpenAddress(site + "requestpassw/");
}

}  // namespace app
