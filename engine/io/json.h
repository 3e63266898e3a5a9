// JSON documents without a class of their own. Classes are better read and written with record_json.h.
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
// Without white space, or indented by so many blanks.
std::string ToText(const Json& document, int indent = -1);

template <>
struct ValueTypeOf<Json> {
    static ValueType Make() { return {.kind = ValueKind::Json, .size = sizeof(Json)}; }
};

}  // namespace engine
