// What the signed-in user has bought, the latest first.
#pragma once

#include "app/profile/profile_section.h"

namespace app {

class PurchaseHistorySection final : public ProfileSection {
public:
    void OnCreated() override;
    void Load() override;

private:
    void Show();

    engine::Ref<engine::SceneObject> shippingHistoryPurchasesContent;
};

}  // namespace app
