// Orders whose home is still on its way to the service. When the page closes in the middle, nobody would ever
// work on them, and their credits would stay reserved. So the device remembers them until they have arrived.
#pragma once

#include <string>

#include "engine/time/promise.h"

namespace app {

struct RenderButtonJson;

class UnsentOrders {
public:
    static void Remember(const RenderButtonJson& order);
    // Its home has arrived. It is launched once the device has forgotten it: a later visit takes back what it
    // finds there, unless the service tells that something has been done with it.
    static engine::Promise<> Forget(const RenderButtonJson& order);

    // Deletes the order with its job, also when the connection is gone for a while. But what the service may
    // have launched stays, whatever this page believes of it: people pay for that.
    static void Withdraw(const RenderButtonJson& order);
    // Of this user, and of pages that are closed.
    static void WithdrawThoseOfEarlierVisits();
};

}  // namespace app
