// Orders whose home is still on its way to the service. When the page closes in the middle, nobody would ever
// work on them, and their credits would stay reserved. So the device remembers them until they have arrived.
#pragma once

#include <string>

namespace app {

struct RenderButtonJson;

class UnsentOrders {
public:
    static void Remember(const RenderButtonJson& order);
    static void Forget(const RenderButtonJson& order);  // its home has arrived

    // Deletes the order with its job, also when the connection is gone for a while. But what the service has
    // launched stays, whatever this page believes of it: people pay for that.
    static void Withdraw(const RenderButtonJson& order);
    // Of this user, and of pages that are closed.
    static void WithdrawThoseOfEarlierVisits();
};

}  // namespace app
