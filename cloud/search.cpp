#include "cloud/search.h"

#include <algorithm>

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

constexpr size_t MOST_CLAUSES = 20;

// "filters.subType" becomes $."filters"."subType"; nothing where a name has other letters than the records'
// keys.
std::optional<std::string> PathOf(const Json& field) {
    if (!field.is_string()) return std::nullopt;
    std::string path = "$";
    bool isNameOpen = false;
    for (const char letter : field.get<std::string>()) {
        if (letter == '.') {
            if (!isNameOpen) return std::nullopt;
            path += '"';
            isNameOpen = false;
            continue;
        }
        const bool isPlain = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                             (letter >= '0' && letter <= '9') || letter == '_';
        if (!isPlain) return std::nullopt;
        if (!isNameOpen) path += ".\"";
        isNameOpen = true;
        path += letter;
    }
    if (!isNameOpen) return std::nullopt;
    return path + '"';
}

std::optional<Value> Plain(const Json& value) {
    if (value.is_string()) return value.get<std::string>();
    if (value.is_number_integer()) return value.get<int64_t>();
    if (value.is_number()) return value.get<double>();
    if (value.is_boolean()) return int64_t{value.get<bool>()};
    return std::nullopt;
}

bool AddCondition(const Json& where, Search& search) {
    if (!where.is_array() || where.size() != 3 || !where[1].is_string()) return false;
    const auto path = PathOf(where[0]);
    if (!path) return false;

    const std::string comparison = where[1];
    const std::string field = where[0] == "type" ? "type" : "json_extract(record, '" + *path + "')";
    if (comparison == "in") {
        if (!where[2].is_array()) return false;
        search.conditions += " AND " + field + " IN (SELECT value FROM json_each(?))";
        search.values.emplace_back(where[2].dump());
        return true;
    }
    const auto value = Plain(where[2]);
    if (!value) return false;
    if (comparison == "==") {
        search.conditions += " AND " + field + " = ?";
    } else if (comparison == "array-contains") {
        search.conditions += " AND EXISTS (SELECT 1 FROM json_each(record, '" + *path + "') WHERE value = ?)";
    } else {
        return false;
    }
    search.values.push_back(*value);
    return true;
}

std::optional<int64_t> Count(const Json& list) {
    if (!list.is_array() || list.size() != 1 || !list[0].is_number_integer() || list[0] < 0)
        return std::nullopt;
    return list[0].get<int64_t>();
}

}  // namespace

ParsedSearch ParseSearch(const Json& clauses) {
    if (!clauses.is_array() || clauses.size() > MOST_CLAUSES)
        return {{}, "A search is a list of up to 20 clauses"};
    Search search;
    for (const Json& clause : clauses) {
        if (!clause.is_object() || clause.size() != 1) return {{}, "A clause is an object with one key"};
        const std::string& kind = clause.begin().key();
        const Json& content = clause.begin().value();
        if (kind == "where") {
            if (!AddCondition(content, search)) {
                return {{}, R"("where" takes [field, "==" or "array-contains" or "in", value])"};
            }
        } else if (kind == "limit" || kind == "offset") {
            const auto count = Count(content);
            if (!count) return {{}, "\"" + kind + "\" takes a list of one number from 0"};
            if (kind == "offset") search.offset = *count;
            if (kind == "limit") search.limit = *count == 0 ? -1 : *count;
        } else {
            return {{}, "There is no clause \"" + kind + "\""};
        }
    }
    return {std::move(search), ""};
}

}  // namespace cloud
