/*
 * Turns editions and environments into the names that also form the addresses of the settings
 * bundles.
 */
#include "app/core/settings/client_edition.h"

#include <array>

namespace app {

const char* NameOf(ClientIdType client) {
    // The order has to match ClientIdType, whose value is the index; at() throws beyond the end.
    constexpr std::array NAMES = {"None", "Orv", "Tolm", "Trelm", "Quenda", "Murvale"};
    return NAMES.at(static_cast<size_t>(client));
}

const char* NameOf(ENVIRONMENT environment) {
    return environment == ENVIRONMENT::Production ? "Production" : "Development";
}

}  // namespace app
