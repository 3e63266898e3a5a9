// Reads what the signed-in user has bought.
#pragma once

#include "engine/time/promise.h"

namespace app {

class PurchaseHistoryController {
public:
    // UserDataProvider has the purchases then, the latest first.
    static engine::Promise<> DownloadPurchaseHistoryOfCurrentUser();
};

}  // namespace app
