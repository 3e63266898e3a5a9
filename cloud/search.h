// The clauses with which clients search a collection: [{"where": ["type","==","object"]},{"limit":
// [0]},{"offset": [0]}]
#pragma once

#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "cloud/database.h"

namespace cloud {

// What a search adds to a statement over a table with a JSON column "record" and the "type" in it.
struct Search {
    std::string conditions;  // each begins with " AND "
    std::vector<Value> values;
    int64_t limit = -1;  // as SQLite has it: everything
    int64_t offset = 0;
};

// A search, or what is wrong with its clauses.
struct ParsedSearch {
    std::optional<Search> search;
    std::string problem;
};
ParsedSearch ParseSearch(const nlohmann::ordered_json& clauses);

}  // namespace cloud
