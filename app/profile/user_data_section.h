// Name, contact and address of the signed-in user, to be changed and stored.
#pragma once

#include "app/profile/delivery_form.h"
#include "app/profile/profile_section.h"

namespace app {

class UserDataSection final : public ProfileSection {
public:
    engine::Event<const std::string&> onNameChanged;  // of the user, as it is stored

    void OnCreated() override;
    void Load() override;

private:
    void Show();
    DeliveryAssetData Typed() const;
    void Save();
    void Tell(const std::string& text, engine::Color color);

    engine::Ref<DeliveryForm> form;
    engine::Ref<engine::Button> saveDataButton;
    engine::Ref<engine::Label> outcome;  // of the latest save
};

}  // namespace app
