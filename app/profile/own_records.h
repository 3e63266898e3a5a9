// What the cloud keeps for the signed-in user alone.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/core/session.h"
#include "app/net/records/asset_data.h"
#include "app/net/web_api.h"
#include "engine/io/record_json.h"
#include "engine/time/promise.h"

namespace app {

// All records of one type, such as Record::TYPE. Rejected when they can't be read, and when somebody else has
// signed in meanwhile.
template <class Record>
engine::Promise<std::vector<std::shared_ptr<Record>>> GetOwnRecords() {
    using Records = std::vector<std::shared_ptr<Record>>;
    const engine::Promise<Records> answered;
    const int32_t user = Session::m_userId;
    AssetDataQuery query;
    query.type = Record::TYPE;
    query.authorFilter = std::to_string(user);
    WebApi::Instance()->GetAssets(
        query,
        [answered, user](const engine::OptionalText& answer) {
            if (user != Session::m_userId) return answered.Reject("Somebody else has signed in");
            const auto records = engine::ReadJson<Records>(answer);
            records ? answered.Resolve(*records) : answered.Reject(records.error);
        },
        [answered](const std::string& reason) { answered.Reject(reason); });
    return answered;
}

}  // namespace app
