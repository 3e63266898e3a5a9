// The sign-in: a page of its own, not a card.
#pragma once

#include "app/net/accounts/registration_form.h"
#include "app/ui/events/network_events.h"
#include "app/ui/popups/popup.h"

namespace app {

// Arguments after title and message: the button's label; when a sign-in has failed before, why; the e-mail,
// if it is known; and a registration that people have left.
class LoginPopup : public Popup {
public:
    void Build() override;
    void Populate(const Options& args) override;
    void PopupOK() override { LoginPreCheck(); }
    engine::Control* First() const override { return email->Text().empty() ? email.Get() : password.Get(); }

    // Signs in unless something is obviously wrong.
    void LoginPreCheck();
    // Whether the edition lets this domain in; all, when it names none.
    static bool CheckValidDomain(const std::string& email);

private:
    Complaint FirstComplaint() const;
    void DoLogin();
    void EndLogin(NetProcess process);
    void ShowError(const std::string& message);
    void StopListening();

    void SetLocaleTexts();
    void OnShowPassword();
    void OpenRegisterPopup();
    void OpenPasswordRequest();

    engine::Ref<engine::InputField> email, password;
    engine::Ref<engine::Label> emailTitle, passwordTitle, rememberMeText, forgotPassText, goRegisterText,
        registerText;
    engine::Ref<ErrorLine> errorText;
    engine::Ref<engine::Toggle> rememberMe;
    engine::Ref<engine::Button> showPassword;
    UnsentRegistration registration;
};

}  // namespace app
