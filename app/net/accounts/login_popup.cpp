#include "app/net/accounts/login_popup.h"

#include <algorithm>
#include <cctype>

#include "app/catalogue/assets/memory_usage.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/location_controller.h"
#include "app/game_manager.h"
#include "app/net/accounts/credentials.h"
#include "app/net/web_api.h"
#include "app/ui/popups/popup_events.h"
#include "app/ui/widgets/data_block.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::FieldKind;
using engine::Theme;

static constexpr auto Localized = &LocalizationHelper::TextOr;

// --- The page ---

void LoginPopup::Build() {
    Piece form = MakeSignInPage(Owner());
    AddMenuLogo(form);
    Piece slogan = Row(form).Padding({0, 0, 36, 0});
    title = Text(slogan, "", engine::type::PageTitle);

    const auto addField = [&form](engine::Ref<engine::Label>& caption, FieldKind kind) {
        Piece block = Column(form).FillWidth().Gap(6).Padding({0, 0, 20, 0});
        caption = Text(block, "", engine::type::Strong);
        return Field(block, "", kind);
    };
    email = addField(emailTitle, FieldKind::Email);
    Piece passwordField = addField(passwordTitle, FieldKind::Password);
    password = passwordField;
    password->SetPadding({12, 44, 0, 0});
    Piece eye = IconButton(passwordField, "eye", "").Pin(Align::Right);
    showPassword = eye;
    eye.Get<engine::Icon>().SetColor(Theme::Current().secondary);
    errorText = ErrorLine::Make(form);

    Piece options = Row(form).FillWidth().Padding({0, 0, 10, 0});
    Piece remember = Checkbox(options, " ");
    rememberMe = remember;
    rememberMeText = remember;
    Space(options);
    Piece forgotPass = LinkButton(options, "");
    forgotPassText = forgotPass;

    Piece enter = Row(form).FillWidth().Padding({0, 0, 16, 28});
    OKButton = TextButton(enter, "", Theme::Current().Primary()).FillWidth().Height(48);
    OKLabel = OKButton->Owner().GetBelow<engine::Label>();
    OKLabel->SetFontSize(15);

    Divider(form);
    Piece registration = Row(form).Gap(8).Padding({0, 0, 16, 0});
    goRegisterText = Text(registration, "").Tint(Theme::Current().secondary);
    Piece goRegister = LinkButton(registration, "");
    registerText = goRegister;

    LinkTabOrder({email, password, rememberMe, showPassword, forgotPass, OKButton, goRegister});
    showPassword->onClick.Add(this, &LoginPopup::OnShowPassword);
    forgotPass.Get<engine::Button>().onClick.Add(this, &LoginPopup::OpenPasswordRequest);
    goRegister.Get<engine::Button>().onClick.Add(this, &LoginPopup::OpenRegisterPopup);
    if (auto* texts = LocationController::Current())
        texts->OnProcessLocations.Add(this, &LoginPopup::SetLocaleTexts);
    GameManager::Instance()->StopAutosaveCycle();
}

void LoginPopup::Populate(const Options& args) {
    SetLocaleTexts();
    OKLabel->SetText(OptionAt<std::string>(args, 2, Localized("LOG_12", "Enviar")));
    errorText->Show({OptionAt<std::string>(args, 3)});
}

void LoginPopup::SetLocaleTexts() {
    title->SetText(Localized("LOG_14", "Tu casa, a escala\ny con muebles reales"));
    emailTitle->SetText(Localized("LOG_01", "E-mail"));
    email->SetPlaceholder(Localized("LOG_02", "tu@correo.com")).SetName(emailTitle->Text());
    passwordTitle->SetText(Localized("LOG_03", "Contraseña"));
    password->SetPlaceholder(Localized("LOG_04", "Tu contraseña")).SetName(passwordTitle->Text());
    rememberMeText->SetText(Localized("LOG_05", "Recordarme"));
    forgotPassText->SetText(Localized("LOG_06", "¿Has olvidado tu contraseña?"));
    goRegisterText->SetText(Localized("LOG_07", "¿Aún no tienes cuenta?"));
    registerText->SetText(Localized("LOG_13", "Regístrate"));
    const bool isMasked = password->Kind() == FieldKind::Password;
    showPassword->SetName(isMasked ? Localized("LOG_15", "Mostrar contraseña")
                                   : Localized("LOG_16", "Ocultar contraseña"));
}

void LoginPopup::OnShowPassword() {
    const bool isMasked = password->Kind() == FieldKind::Password;
    password->SetKind(isMasked ? FieldKind::Text : FieldKind::Password);
    showPassword->Owner().GetBelow<engine::Icon>()->SetName(isMasked ? "eye-slash" : "eye");
    SetLocaleTexts();
}

// --- What may be sent ---

void LoginPopup::LoginPreCheck() {
    const Complaint complaint = FirstComplaint();
    errorText->Show(complaint);
    if (complaint.text.empty()) DoLogin();
}

Complaint LoginPopup::FirstComplaint() const {
    const Complaint wrongEmail{Localized("LOG_09", "Tu email no parece correcto."), email};
    if (email->Text().empty()) return {Localized("LOG_08", "Debes Introducir tu email."), email};
    if (!CheckValidEmail(email->Text())) return wrongEmail;
    if (password->Text().empty()) return {Localized("LOG_10", "Debes Introducir tu contraseña."), password};
    if (!CheckValidDomain(email->Text())) return wrongEmail;
    return {};
}

static bool IsLetter(char symbol) {
    return std::isalpha(static_cast<unsigned char>(symbol));
}
static bool IsLetterOrDigit(char symbol) {
    return std::isalnum(static_cast<unsigned char>(symbol));
}

// Pieces joined by single dots; none of them is empty.
template <class Check>
static bool AreParts(std::string_view text, size_t least, const Check& check) {
    size_t count = 0;
    for (size_t start = 0; start <= text.size(); ++count) {
        const size_t end = std::min(text.find('.', start), text.size());
        const std::string_view part = text.substr(start, end - start);
        if (part.empty() || !check(part)) return false;
        start = end + 1;
    }
    return count >= least;
}

bool LoginPopup::CheckValidEmail(const std::string& email) {
    const size_t at = email.find('@');
    if (at == std::string::npos) return false;
    const auto isName = [](std::string_view part) {
        return std::all_of(part.begin(), part.end(), [](char symbol) {
            return IsLetterOrDigit(symbol) ||
                   std::string_view("-!#$%&'*+/=?^_{|}~").find(symbol) != std::string_view::npos;
        });
    };
    const auto isDomain = [](std::string_view part) {
        bool afterHyphen = false;
        for (const char symbol : part) {
            const bool isHyphen = symbol == '-';
            if (!IsLetterOrDigit(symbol) && (!isHyphen || afterHyphen)) return false;
            afterHyphen = isHyphen;
        }
        return IsLetter(part.front()) && !afterHyphen;
    };
    const std::string_view text = email;
    return AreParts(text.substr(0, at), 1, isName) && AreParts(text.substr(at + 1), 2, isDomain);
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
    OKButton->SetInteractable(false);
    NetworkEvents::OnNetProcessFinish.Add(this, &LoginPopup::EndLogin);
    NetworkEvents::OnNetProcessFinish.Add(GameManager::Instance().Get(), &GameManager::EndLogin);
    NetworkEvents::OnDropError.Add(this, &LoginPopup::ShowError);
    UIEvents::Trigger_ShowLoading(3, 0.8f, true);
    NetworkEvents::Trigger_LoadProgress(0);
    WebApi::Instance()->LoginToServer(email->Text(), password->Text());
}

void LoginPopup::StopListening() {
    NetworkEvents::OnNetProcessFinish.Remove(this, &LoginPopup::EndLogin);
    NetworkEvents::OnNetProcessFinish.Remove(GameManager::Instance().Get(), &GameManager::EndLogin);
    NetworkEvents::OnDropError.Remove(this, &LoginPopup::ShowError);
}

void LoginPopup::ShowError(const std::string& message) {
    StopListening();
    OKButton->SetInteractable(true).Select();
    UIEvents::Trigger_HideLoading();
    // Other messages say nothing about what was typed.
    errorText->Show({message, message == WrongCredentialsText() ? password : nullptr});
}

void LoginPopup::EndLogin(NetProcess process) {
    if (process != NetProcess::LOGIN) return;
    StopListening();
    // Before anything that takes time: the page may be closed at any moment.
    if (rememberMe->IsOn()) CredentialsData{email->Text(), password->Text()}.Remember();
    UIEvents::Trigger_PopupKill(PopupType::LOGIN);
    MemoryUsage::Instance().ReleaseUnusedResourcesFromMemory(false);
}

// --- Elsewhere ---

void LoginPopup::OpenRegisterPopup() {
    UIEvents::Trigger_PopupKill(PopupType::LOGIN);
    UIEvents::Trigger_PopupOpen(PopupType::REGISTER, "", "", {Localized("LOG_12", "Register")});
}

void LoginPopup::OpenPasswordRequest() {
    const auto& site = ConfigurationInstaller::Instance().GetInstallSettings().WEB_SITE_URL;
    engine::Host::Current().device.OpenAddress(site + "requestpassw/");
}

}  // namespace app
