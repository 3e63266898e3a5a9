/*
 * Shows a registration form and, once the account exists, a confirmation in its place; both are
 * built at once and one is hidden. SubmitRegisterForm posts to the website when FirstComplaint
 * finds nothing, and the answer either swaps the two groups or shows a reason. On the way to the
 * sign-in, Unsent packs up what was typed; the sign-in keeps it and Populate puts it back when
 * people return.
 */
#include "app/net/accounts/registration_form.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/password_rule.h"
#include "app/core/texts/regex_helper.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/widgets/menu_logo.h"
#include "engine/io/http.h"
#include "engine/time/log.h"

namespace app {

using namespace engine::build;
using engine::FieldKind;
using engine::Theme;

// The website address from here gets page names appended as they are, so it has to end in a slash.
static const ClientLocalSetting& Edition() {
    return ConfigurationInstaller::Instance().GetInstallSettings();
}

// The outcome comes before the status, which means something only when the server has answered.
// TimedOut has to be asked first, as the next condition would catch it too and blame the
// connection.
static std::string ReasonOf(const engine::HttpAnswer& answer) {
    if (answer.outcome == engine::HttpAnswer::Outcome::TimedOut)
        return Localized("REG_14", "El servicio tarda demasiado. Vuelve a intentarlo en unos minutos.");
    if (answer.outcome != engine::HttpAnswer::Outcome::Answered)
        return Localized("REG_12", "No hay conexión. Vuelve a intentarlo cuando la tengas.");
    if (answer.status == 409)
        return Localized("REG_11",
                         "Ya hay una cuenta con este e-mail. Inicia sesión o pide otra contraseña.");
    return Localized("REG_13", "No se ha podido crear la cuenta. Vuelve a intentarlo en unos minutos.");
}

// --- The page ---

void RegistrationForm::Build() {
    Piece page = MakeSignInPage(Owner());
    AddHeading(page).Padding({0, 0, 0, 28});

    Piece form = Column(page, "Form").FillWidth();
    registrationForm = form;
    Text(form, Localized("REG_03", "Crear cuenta"), engine::type::PageTitle);
    emailInput = AddField(form, "LOG_01", "E-mail", FieldKind::Email);
    Piece names = Row(form).FillWidth().Gap(12);
    nameInput = AddField(names, "REG_08", "Nombre", FieldKind::GivenName);
    lastNameInput = AddField(names, "REG_09", "Apellidos", FieldKind::FamilyName);
    passwordInput = AddField(form, "LOG_03", "Contraseña", FieldKind::NewPassword);
    passwordInput->SetPlaceholder(Localized("REG_15", "Entre 8 y 16 caracteres"));
    repeatPasswordInput = AddField(form, "REG_10", "Repite la contraseña", FieldKind::NewPassword);
    Piece read = LinkButton(form, Localized("REG_01", "Leer las condiciones y la política de privacidad"));
    Piece conditions = Checkbox(
        form, Localized("REG_02", "He leído y acepto las condiciones de uso y la política de privacidad."));
    conditions.FillWidth().Height(64);
    // Fills the width and takes its height from the content, so the long sentence has room to
    // wrap.
    conditions.Get<engine::Label>().Element().SetSizing(engine::Sizing::Fill, engine::Sizing::Content);
    conditionsToggle = conditions;
    errorText = ErrorLine::Make(form);
    Piece enter = Row(form).FillWidth().Padding({0, 0, 16, 12});
    OKButton = TextButton(enter, Localized("REG_03", "Crear cuenta"), Theme::Current().Primary())
                   .FillWidth()
                   .Height(48);
    loginButton = LinkButton(form, Localized("REG_04", "Ya tengo cuenta"));

    // Hidden until the server has accepted the registration.
    Piece confirmation = Column(page, "Confirmation").FillWidth().Gap(12).Hidden();
    confirmationGroup = confirmation;
    Text(confirmation, Localized("REG_05", "¡Cuenta creada!"), engine::type::PageTitle);
    Text(confirmation, Localized("REG_06", "Ya puedes iniciar sesión con tu e-mail y tu contraseña."),
         engine::type::Lead)
        .FillWidth();
    // A second way to the sign-in with the same handler as loginButton; after success it also
    // becomes OKButton.
    registrationLoginButton =
        TextButton(confirmation, Localized("POP_53", "Iniciar sesión"), Theme::Current().Primary())
            .FillWidth()
            .Height(48);
    Piece writeUs = LinkButton(confirmation, Localized("REG_07", "¿Algún problema? Escríbenos"));

    read.Get<engine::Button>().onClick.Add(this, &RegistrationForm::OpenConditions);
    loginButton->onClick.Add(this, &RegistrationForm::OpenLoginPopup);
    registrationLoginButton->onClick.Add(this, &RegistrationForm::OpenLoginPopup);
    writeUs.Get<engine::Button>().onClick.Add(this, &RegistrationForm::GotoURL);
}

// The caption is looked up once, while building, and also names the field, so the tests can find
// it by what people read.
engine::Ref<engine::InputField> RegistrationForm::AddField(Piece column, const char* key, const char* caption,
                                                           FieldKind kind) {
    const std::string text = Localized(key, caption);
    Piece block = Column(column, text).FillWidth().Gap(6).Padding({0, 0, 14, 0});
    Text(block, text, engine::type::Strong);
    return Field(block, "", kind).Called(text);
}

// The order matters twice: it decides which blank field is complained about first, and it ties
// each field to its place in UnsentRegistration, from the e-mail at 0 to the repeated password at
// 4. Populate and Unsent both rely on it.
std::array<engine::Ref<engine::InputField>, 5> RegistrationForm::Fields() const {
    return {emailInput, nameInput, lastNameInput, passwordInput, repeatPasswordInput};
}

void RegistrationForm::Populate(const Options& args) {
    // Index 3, because title, message and the button's label come before it. Blank texts also
    // clear whatever the fields held.
    const auto before = OptionAt<UnsentRegistration>(args, 3);
    for (size_t i = 0; i < before.texts.size(); ++i) Fields()[i]->SetText(before.texts[i]);
    conditionsToggle->SetOn(before.acceptsConditions);
}

UnsentRegistration RegistrationForm::Unsent() const {
    UnsentRegistration unsent;
    // A successful answer has switched the form off, so neither the names nor the password travel
    // on to the sign-in.
    if (!registrationForm->IsActiveSelf()) return unsent;  // the account exists
    for (size_t i = 0; i < unsent.texts.size(); ++i) unsent.texts[i] = Fields()[i]->Text();
    unsent.acceptsConditions = conditionsToggle->IsOn();
    return unsent;
}

// --- What may be sent ---

Complaint RegistrationForm::FirstComplaint() const {
    const auto missing = Localized("POP_530", "Rellena todos los campos y acepta las condiciones.");
    // Blank fields come before every other check, so a wrong e-mail isn't mentioned while
    // something is still missing. The conditions share the message but have no field to lead to.
    for (const auto& field : Fields()) {
        if (field->Text().empty()) return {missing, field};
    }
    if (!conditionsToggle->IsOn()) return {missing, nullptr};

    const std::string& password = passwordInput->Text();
    // The sign-in takes no other.
    if (!RegexHelper::CheckEmailFormat(TypedEmail(*emailInput)))
        return {Localized("POP_525", "Este e-mail no parece correcto."), emailInput};
    if (CountCharacters(password) < 6)
        return {Localized("POP_526", "La contraseña debe tener entre 8 y 16 caracteres."), passwordInput};
    // What passes the count above can still fail here: "corta" has 5 characters and stops there,
    // while "cortañ7" has 7 and stops here.
    if (!IsGoodPassword(password))
        return {Localized("POP_527", "La contraseña debe tener entre 8 y 16 caracteres."), passwordInput};
    // Compared after the rules for the password itself, so people repeat one that will be
    // accepted.
    if (password != repeatPasswordInput->Text())
        return {Localized("POP_528", "Las contraseñas no coinciden."), repeatPasswordInput};
    // Looked at last: a surname such as "R" is reported once the passwords match.
    for (const auto& field : {nameInput, lastNameInput}) {
        if (CountCharacters(field->Text()) < 2)
            return {Localized("POP_529", "El nombre y los apellidos deben tener al menos 2 caracteres."),
                    field};
    }
    return {};
}

// --- Sending ---

void RegistrationForm::SubmitRegisterForm() {
    const Complaint complaint = FirstComplaint();
    // Called for an empty complaint too, so that an earlier message doesn't stay while the form is
    // being sent.
    errorText->Show(complaint);
    if (complaint.text.empty()) SendRegistrationData();
}

void RegistrationForm::SendRegistrationData() {
    OKButton->SetInteractable(false);  // one account is enough
    // The e-mail goes through TypedEmail, as it does when signing in, so that both use the same
    // address without blanks around it.
    engine::Http::Send(
        engine::Http::Form("POST", Edition().WEB_SITE_URL + "v_registerpre.php",
                           {{"email", TypedEmail(*emailInput)},
                            {"name", nameInput->Text()},
                            {"lastname", lastNameInput->Text()},
                            {"password", passwordInput->Text()},
                            {"client", Edition().REGISTRATION_KEY}}),
        [form = engine::Ref(*this)](const engine::HttpAnswer& answer) {
            // The page may have been closed before the answer arrives; the captured Ref is then
            // empty and nothing may be touched.
            if (!form) return;
            form->OKButton->SetInteractable(true);
            const bool isAnswered = answer.outcome == engine::HttpAnswer::Outcome::Answered;
            // Integer division takes 200 to 299 as success: 201 / 100 is 2, 302 / 100 is 3.
            if (isAnswered && answer.status / 100 == 2) {
                engine::Log::Info("Registration successful!");
                form->registrationForm->SetActive(false);
                form->confirmationGroup->SetActive(true);
                // From here on, confirming the page means going to the sign-in. The group is made
                // active before its button is selected.
                form->OKButton = form->registrationLoginButton;
                return form->OKButton->Select();
            }
            form->OKButton->Select();
            // A 409 means the e-mail is taken, so the complaint leads to that field; otherwise the
            // selection stays on the button, ready for another try.
            form->errorText->Show({ReasonOf(answer), answer.status == 409 ? form->emailInput : nullptr});
        });
}

// --- Elsewhere ---

void RegistrationForm::OpenLoginPopup() {
    UIEvents::Trigger_PopupKill(PopupType::REGISTER);
    // The empty string stands where the sign-in expects the reason of a failure, which keeps the
    // e-mail at index 4 and the registration at 5. After success the registration is blank but the
    // e-mail still goes along, so the password is all that's left to type.
    UIEvents::Trigger_PopupOpen(
        PopupType::LOGIN, "", "",
        {Localized("LOG_12", "Entrar"), std::string(), TypedEmail(*emailInput), Unsent()});
}

void RegistrationForm::OpenConditions() {
    engine::Host::Current().device.OpenAddress(Edition().WEB_SITE_URL + "condiciones/");
}

void RegistrationForm::GotoURL() {
    engine::Host::Current().device.OpenAddress(Edition().WEB_SITE_URL + "soporteform/");
}

}  // namespace app
