// Makes an account on the product's web site.
#pragma once

#include <array>

#include "app/net/accounts/sign_in_page.h"
#include "app/ui/popups/popup.h"

namespace app {

// What people have typed and not sent. The sign-in keeps it while they are there, and nobody else does: it
// has their password.
struct UnsentRegistration {
    std::array<std::string, 5> texts;  // of the fields, from above
    bool acceptsConditions = false;
};

// After title, message and the button's label: what was typed before.
class RegistrationForm : public Popup {
public:
    void Build() override;
    void Populate(const Options& args) override;
    void PopupOK() override { SubmitRegisterForm(); }
    engine::Button* WayOut() const override { return loginButton.Get(); }

    void SubmitRegisterForm();
    void OpenLoginPopup();
    void OpenConditions();  // what people accept
    void GotoURL();         // to the site's support

private:
    engine::Ref<engine::InputField> AddField(Piece column, const char* key, const char* caption,
                                             engine::FieldKind kind);
    std::array<engine::Ref<engine::InputField>, 5> Fields() const;
    UnsentRegistration Unsent() const;
    Complaint FirstComplaint() const;
    void SendRegistrationData();

    engine::Ref<engine::InputField> emailInput, nameInput, lastNameInput, passwordInput, repeatPasswordInput;
    engine::Ref<engine::Toggle> conditionsToggle;
    engine::Ref<engine::Button> loginButton;
    engine::Ref<engine::Button> registrationLoginButton;  // once the account exists
    engine::Ref<ErrorLine> errorText;
    engine::Ref<engine::SceneObject> registrationForm, confirmationGroup;
};

}  // namespace app
