#include "cloud/search.h"

#include <algorithm>

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

constexpr size_t MOST_CLAUSES = 20;

// "filters.subType" becomes "filters" and "subType"; nothing where a name has other letters than the records'
// keys.
std::optional<std::vector<std::string>> PathOf(const Json& field) {
    if (!field.is_string()) return std::nullopt;
    std::vector<std::string> path{""};
    for (const char letter : field.get<std::string>()) {
        const bool isPlain = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                             (letter >= '0' && letter <= '9') || letter == '_';
        if (isPlain) {
            path.back() += letter;
        } else if (letter == '.' && !path.back().empty()) {
            path.emplace_back();
        } else {
            return std::nullopt;
        }
    }
    if (path.back().empty()) return std::nullopt;
    return path;
}

// Records have 1 as well as true.
Json Plain(const Json& value) {
    return value.is_boolean() ? Json(int{value.get<bool>()}) : value;
}

bool IsPlain(const Json& value) {
    return value.is_string() || value.is_number() || value.is_boolean();
}

bool AddClause(const Json& where, const std::string& indexed, Search& search) {
    if (!where.is_array() || where.size() != 3) return false;
    const auto path = PathOf(where[0]);
    if (!path) return false;

    const Json &comparison = where[1], &value = where[2];
    FieldClause clause{*path, {}, comparison == "array-contains"};
    if (comparison == "in" && value.is_array()) {
        for (const Json& one : value) clause.values.insert(Plain(one));
    } else if ((comparison == "==" || clause.isForList) && IsPlain(value)) {
        clause.values.insert(Plain(value));
    } else {
        return false;
    }
    if ((where[0] == "type" || where[0] == indexed) && comparison == "==" && value.is_string()) {
        search.conditions +=
            where[0] == "type" ? " AND type = ?" : " AND json_extract(record, '$." + indexed + "') = ?";
        search.values.emplace_back(value.get<std::string>());
    } else {
        search.fields.push_back(std::move(clause));
    }
    return true;
}

bool Fits(const Json& record, const FieldClause& clause) {
    const Json* field = &record;
    for (const std::string& name : clause.path) {
        if (!field->is_object() || !field->contains(name)) return false;
        field = &field->at(name);
    }
    const auto isAskedFor = [&](const Json& value) {
        return IsPlain(value) && clause.values.contains(Plain(value));
    };
    return clause.isForList ? std::any_of(field->begin(), field->end(), isAskedFor) : isAskedFor(*field);
}

// All texts are written alike, so that most records needn't be taken apart.
bool MayFit(const std::string& text, const FieldClause& clause) {
    if (clause.values.size() != 1 || !clause.values.begin()->is_string()) return true;
    return text.find(clause.values.begin()->dump()) != std::string::npos;
}

bool Fits(const std::string& text, const std::vector<FieldClause>& clauses) {
    const auto mayFit = [&](const FieldClause& clause) { return MayFit(text, clause); };
    if (clauses.empty()) return true;
    if (!std::all_of(clauses.begin(), clauses.end(), mayFit)) return false;
    const Json record = Json::parse(text);
    return std::all_of(clauses.begin(), clauses.end(),
                       [&](const FieldClause& clause) { return Fits(record, clause); });
}

std::optional<int64_t> Count(const Json& list) {
    if (!list.is_array() || list.size() != 1 || !list[0].is_number_integer() || list[0] < 0)
        return std::nullopt;
    return list[0].get<int64_t>();
}

}  // namespace

ParsedSearch ParseSearch(const Json& clauses, const std::string& indexed) {
    if (!clauses.is_array() || clauses.size() > MOST_CLAUSES)
        return {{}, "A search is a list of up to 20 clauses"};
    Search search;
    for (const Json& clause : clauses) {
        if (!clause.is_object() || clause.size() != 1) return {{}, "A clause is an object with one key"};
        const std::string& kind = clause.begin().key();
        const Json& content = clause.begin().value();
        if (kind == "where") {
            if (!AddClause(content, indexed, search)) {
                return {{}, R"("where" takes [field, "==" or "array-contains" or "in", value])"};
            }
        } else if (kind == "limit" || kind == "offset") {
            const auto count = Count(content);
            if (!count) return {{}, "\"" + kind + "\" takes a list of one number from 0"};
            (kind == "offset" ? search.offset : search.limit) = *count;
        } else {
            return {{}, "There is no clause \"" + kind + "\""};
        }
    }
    return {std::move(search), ""};
}

void ShowFound(Database& database, const std::string& table, const std::vector<Row>& candidates,
               const Search& search, const std::function<bool(const Row&)>& show) {
    constexpr size_t AT_ONCE = 10;
    int64_t count = 0;
    for (size_t begin = 0; begin < candidates.size(); begin += AT_ONCE) {
        Json numbers = Json::array();
        for (size_t i = begin; i < std::min(begin + AT_ONCE, candidates.size()); ++i)
            numbers.push_back(candidates[i].Number(0));
        // A cross join keeps their order.
        const auto rows =
            database.Rows("SELECT found.id, found.record FROM json_each(?) AS asked CROSS JOIN " + table +
                              " AS found ON found.number = asked.value",
                          {numbers.dump()});
        for (const Row& row : rows) {
            if (!Fits(row.Text(1), search.fields) || ++count <= search.offset) continue;
            if (!show(row) || count - search.offset == search.limit) return;
        }
    }
}

}  // namespace cloud
