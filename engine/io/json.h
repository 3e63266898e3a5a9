// JSON documents without a class of their own. Json itself throws when a value is of another kind than asked
// for: take what comes from outside through Member() and FromJson<T>() of record_json.h.
#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

#include "engine/io/record.h"
#include "engine/io/result.h"

namespace engine {

// Objects keep the order of their members.
using Json = nlohmann::ordered_json;

Result<Json> ParseJson(std::string_view text);
// The member of that name; null when there is none, or when the document is no object at all.
const Json& Member(const Json& document, std::string_view name);
// Without white space, or indented by so many blanks.
std::string ToText(const Json& document, int indent = -1);

template <>
struct ValueTypeOf<Json> {
    static ValueType Make() { return {.kind = ValueKind::Json, .size = sizeof(Json)}; }
};

}  // namespace engine
