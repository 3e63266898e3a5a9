// What the demo account has bought: the shop itself writes these records.
#include <fstream>

#include "cloud/service.h"

namespace cloud {

void FillDemoPurchases(Service& service) {
    std::ifstream file(service.options.content / "accounts/purchases.json");
    for (nlohmann::ordered_json record : nlohmann::ordered_json::parse(file)) {
        const std::string id = record.at("_id");
        record.update({{"name", "Purchase"},
                       {"type", "Purchase"},
                       {"author", std::to_string(service.owner)},
                       {"version", id}});
        service.database.Change("INSERT OR REPLACE INTO assets (id, author, record) VALUES (?, ?, ?)",
                                {id, service.owner, record.dump()});
    }
}

}  // namespace cloud
