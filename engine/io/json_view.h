// A JSON text in place: where its values stand, without a copy of any of them. Records take what they know
// straight from the text.
#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Documents nest far less; whoever walks through one may do so recursively.
constexpr size_t MAX_JSON_DEPTH = 200;

// One value of a text that outlives it. What it holds follows it: a list's elements one after the other, an
// object's each after its name.
struct JsonView {
    enum class Kind : uint8_t { Null, Bool, Number, Text, List, Object };
    Kind kind = Kind::Null;
    bool hasEscapes = false;
    uint32_t span = 1;      // of values up to the next one beside it
    std::string_view text;  // as it is written, with its quotes

    bool IsStructured() const { return kind >= Kind::List; }
    const JsonView* Inner() const { return this + 1; }
    const JsonView* Next() const { return this + span; }  // also the end of what it holds
    size_t Count() const;                                 // elements, or members
    const JsonView* Find(std::string_view name) const;    // the first member of that name, or null

    std::string String() const;  // a text's letters; of a number or a bool, how it is written
    nlohmann::ordered_json Plain() const;    // a value that holds no others
    nlohmann::ordered_json Members() const;  // an object with what it holds itself, and empty objects and lists
};

// All values of a text, the outermost first. None where ParseJson() finds a mistake, nor for a few odd texts
// that it can read all the same.
std::vector<JsonView> ViewJson(std::string_view text);
// The same of the value that a text begins with, whatever follows it.
std::vector<JsonView> ViewFirstJson(std::string_view text);

}  // namespace engine
