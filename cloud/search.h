// The clauses with which clients search a collection: [{"where": ["type","==","object"]},{"limit":
// [0]},{"offset": [0]}]
#pragma once

#include <functional>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "cloud/database.h"

namespace cloud {

// Asks for one of these values in a field of the records, or in the list there.
struct FieldClause {
    std::vector<std::string> path;
    std::set<nlohmann::ordered_json> values;
    bool isForList = false;
};

struct Search {
    std::string conditions;  // for a statement over the table's columns; each begins with " AND "
    std::vector<Value> values;
    std::vector<FieldClause> fields;
    int64_t limit = 0;  // 0: everything
    int64_t offset = 0;
};

// A search, or what is wrong with its clauses.
struct ParsedSearch {
    std::optional<Search> search;
    std::string problem;
};
// The table has an index on `indexed`, a field of its records, as on `type`.
ParsedSearch ParseSearch(const nlohmann::ordered_json& clauses, const std::string& indexed);

// Shows the ids and records of what is found among the candidates' numbers, as long as it answers true. Only
// a few are read at a time, and looked at outside the database, where others can go on meanwhile.
void ShowFound(Database& database, const std::string& table, const std::vector<Row>& candidates,
               const Search& search, const std::function<bool(const Row&)>& show);

}  // namespace cloud
