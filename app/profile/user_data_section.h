// Name, contact and address of the signed-in user, to be changed and stored: in the profile, and on the way
// to a purchase.
#pragma once

#include <memory>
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
    void ServePurchase();  // which begins with what is stored, and where that is up to people
    void Load() override;
    void OnEnabled() override;

private:
    void Build(const std::string& saveLabel);
    std::shared_ptr<const DeliveryAssetData> Draft() const;
    void TellOfDraft();
    void Show();
    void Save();
    void Tell(const std::string& text, engine::Color color);

    bool isForPurchase = false;
    engine::Ref<DeliveryForm> form;
    engine::Ref<engine::Button> saveDataButton;
    engine::Ref<engine::Label> outcome;               // of the latest save
    std::optional<engine::LeavingQuestion> question;  // while something is typed that isn't saved
};

}  // namespace app
