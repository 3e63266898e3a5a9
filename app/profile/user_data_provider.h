// What the shop knows of the signed-in user.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/core/service.h"

namespace app {

struct DeliveryAssetData;
struct PurchaseAssetData;

class UserDataProvider : public Service<UserDataProvider> {
public:
    std::string BraintreeCustomerId;  // of the payment provider
    std::shared_ptr<app::DeliveryAssetData> DeliveryAssetData;
    std::vector<std::shared_ptr<PurchaseAssetData>> PurchaseHistory;
};

}  // namespace app
