// Usage metrics: kept as they were sent, with who and when.
#include "cloud/service.h"

namespace cloud {

namespace {

constexpr int64_t MOST_STORED = 2 << 20, LEAST_SIZE = 1 << 10;  // bytes for an account, and that each counts

void Store(Service& service, int64_t account, const std::string& metric) {
    Database::Transaction transaction(service.database);
    service.database.Change("INSERT INTO metrics (account, received, record) VALUES (?, ?, ?)",
                            {account, Now(), metric});
    // The oldest make room for it.
    service.database.Change(
        "DELETE FROM metrics WHERE number IN (SELECT number FROM (SELECT number, sum(max(size, ?)) "
        "OVER (ORDER BY number DESC) AS together FROM metrics WHERE account = ?) WHERE together > ?)",
        {LEAST_SIZE, account, MOST_STORED});
    transaction.Commit();
}

void TakeMetric(Call& call, Service& service) {
    const auto record = call.ReadJson();
    if (!record) return;
    if (!record->is_object() || !record->contains("dataProject") || !record->contains("dataAsset")) {
        return call.Refuse(400, "A metric has dataProject and dataAsset");
    }
    Store(service, call.user.id, record->dump());
    call.Reply(nlohmann::ordered_json::object());
}

}  // namespace

void AddMetrics(Routes& routes) {
    routes.Post("/api/loggings", Access::SignedIn, TakeMetric);
}

}  // namespace cloud
