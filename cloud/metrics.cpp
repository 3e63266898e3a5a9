// Usage metrics: kept as they were sent, with who and when.
#include "cloud/service.h"

namespace cloud {

void AddMetrics(Routes& routes) {
    routes.Post("/api/loggings", Access::SignedIn, [](Call& call, Service& service) {
        const auto record = call.ReadJson();
        if (!record) return;
        if (!record->is_object() || !record->contains("dataProject") || !record->contains("dataAsset")) {
            return call.Refuse(400, "A metric has dataProject and dataAsset");
        }
        service.database.Change("INSERT INTO metrics (account, received, record) VALUES (?, ?, ?)",
                                {call.user.id, Now(), record->dump()});
        call.Reply(nlohmann::ordered_json::object());
    });
}

}  // namespace cloud
