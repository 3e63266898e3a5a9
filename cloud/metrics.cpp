// Usage metrics: kept as they were sent, with who and when.
#include "cloud/service.h"

namespace cloud {

namespace {

// 2 MiB and 1 KiB, so an account keeps at most 2048 records, however small they are.
constexpr int64_t MOST_STORED = 2 << 20, LEAST_SIZE = 1 << 10;  // bytes for an account, and that each counts

// The query adds up sizes from the newest record to the oldest and deletes those at which the sum
// exceeds the limit. Of three records of 1 MiB each, the sums are 1, 2 and 3 MiB, and only the
// oldest goes. Insertion and deletion share a transaction, so they take effect together.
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

bool HasRoom(Service& service, int64_t account, size_t size) {
    // A sum over no rows is NULL in SQL, which coalesce() makes 0 for an account without metrics.
    const auto stored =
        service.database.First("SELECT coalesce(sum(size), 0) FROM metrics WHERE account = ?", {account});
    return LeavesRoomToOthers(service.options.data, size, stored->Number(0) + size);
}

void TakeMetric(Call& call, Service& service) {
    const auto record = call.ReadJson();
    if (!record) return;
    if (!record->is_object() || !record->contains("dataProject") || !record->contains("dataAsset")) {
        return call.Refuse(400, "A metric has dataProject and dataAsset");
    }
    // The room is checked for the same text that is stored, not for the body as it arrived.
    const std::string metric = record->dump();
    if (!HasRoom(service, call.user.id, metric.size())) {
        return call.Refuse(507, "There is no room to store this");
    }
    Store(service, call.user.id, metric);
    call.Reply(nlohmann::ordered_json::object());
}

}  // namespace

void AddMetrics(Routes& routes) {
    // Needs a signed-in user, because records are stored and limited by the account's id.
    routes.Post("/api/loggings", Access::SignedIn, TakeMetric);
}

}  // namespace cloud
