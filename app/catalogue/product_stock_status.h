// What a retailer says of a product's stock.
#pragma once

#include <array>
#include <cstdint>

#include "engine/io/record.h"

namespace app {

struct ProductStockStatus {
    enum class Status : int32_t {
        NOT_AVAILABLE = 0,  // no longer sold
        SOLD_OUT = 1,       // for the time being
        ADD = 2,            // may go into the cart
        NONE = 3,           // the retailer doesn't say
        CHECKING_STATUS = 4,
    };

    engine::OptionalText id;
    engine::OptionalText error;        // when the retailer gave no status
    engine::OptionalText add_to_cart;  // the status by name
    bool click_and_car = false;
    engine::OptionalText origin;

    ZELMORA_RECORD(ProductStockStatus, id, error, add_to_cart, click_and_car, origin)

    // A name that is missing or unknown means ADD.
    Status GetStatus() const {
        for (size_t i = 0; i < NAMES.size(); ++i) {
            if (add_to_cart == NAMES[i]) return static_cast<Status>(i);
        }
        return Status::ADD;
    }
    void SetStatus(Status status) { add_to_cart = NAMES[static_cast<size_t>(status)]; }
    // Also of a product that the retailer says not to know.
    bool WasTold() const { return GetStatus() != Status::NONE || !error.empty(); }

    static ProductStockStatus Of(Status status) {
        ProductStockStatus made;
        made.SetStatus(status);
        return made;
    }

private:
    static constexpr std::array<const char*, 5> NAMES = {"NOT_AVAILABLE", "SOLD_OUT", "ADD", "NONE",
                                                         "CHECKING_STATUS"};
};

}  // namespace app
