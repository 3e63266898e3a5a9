// How many renders on the server a user has left, as the account gateway answers it.
#pragma once

#include "engine/io/record.h"

namespace app {

struct GatewayStatusMsg {
    engine::OptionalText status;
    int32_t code = 0;
    engine::OptionalText message;

    ZELMORA_RECORD(GatewayStatusMsg, status, code, message)
};

struct GatewayCredits {
    int32_t quantity = 0;  // in all
    int32_t paidQuantity = 0, freeQuantity = 0;
    engine::OptionalText expiresAt;
    bool isPermanent = false;

    ZELMORA_RECORD(GatewayCredits, quantity, paidQuantity, freeQuantity, expiresAt, isPermanent)
};

struct CreditsData {
    GatewayStatusMsg StatusMsg;
    GatewayCredits Data;

    ZELMORA_RECORD(CreditsData, StatusMsg, Data)
};

}  // namespace app
