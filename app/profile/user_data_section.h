// Name, contact and address of the signed-in user, to be changed and stored: in the profile, and on the way
// to a purchase.
#pragma once

#include <optional>

#include "app/profile/delivery_form.h"
#include "app/profile/profile_section.h"
#include "engine/visit.h"

namespace app {

class UserDataSection final : public ProfileSection {
public:
    engine::Event<const std::string&> onNameChanged;  // of the user, as it is stored
    engine::Event<> onAccepted;                       // what it shows is what holds, after reading or saving
    engine::Event<bool> onNotStored;                  // it holds for now; whether people wanted it to be kept

    static UserDataSection& Make(engine::SceneObject& column, const std::string& saveLabel);
    void Load() override;
    void OnEnabled() override;

    engine::Ref<DeliveryForm> form;

private:
    void Build(const std::string& saveLabel);
    void Show();
    void Save();
    void Tell(const std::string& text, engine::Color color);

    engine::Ref<engine::Button> saveDataButton;
    engine::Ref<engine::Label> outcome;               // of the latest save
    std::optional<engine::LeavingQuestion> question;  // while something is typed that isn't saved
};

}  // namespace app
