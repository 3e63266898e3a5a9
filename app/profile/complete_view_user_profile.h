// The user's page: their data, and what they have bought.
#pragma once

#include "app/ui/pages/complete_view.h"

namespace app {

class CompleteViewUserProfile final : public CompleteView {
public:
    void InitializeView() override;

private:
    // A button and what it opens. The button and its label exist once the page is built; the
    // content is null until the section is first shown.
    struct Section {
        engine::Ref<engine::Button> button;
        engine::Ref<engine::Label> label;
        engine::Ref<engine::SceneObject> content;
    };

    void AddSection(engine::SceneObject& buttons, Section& section, const std::string& title,
                    void (CompleteViewUserProfile::*show)());
    void ShowUserData();
    void ShowPurchaseHistory();
    void ShowOnly(const Section& shown);
    void ShowName(const std::string& name);

    engine::Ref<engine::Label> userNameTitle;
    // The column below whose buttons the sections are added when they are first needed.
    engine::Ref<engine::SceneObject> page;
    Section userData, shippingHistory;
};

}  // namespace app
