// Values by name in the order in which they came, for records that hold a JSON object with free keys.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// Small by nature: a look-up goes through the entries.
template <class Value>
class OrderedMap : public std::vector<std::pair<std::string, Value>> {
public:
    using std::vector<std::pair<std::string, Value>>::vector;

    Value* Find(std::string_view key) {
        for (auto& [name, value] : *this) {
            if (name == key) return &value;
        }
        return nullptr;
    }
    const Value* Find(std::string_view key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    // The value of that name, made when there is none.
    Value& operator[](std::string_view key) {
        if (Value* known = Find(key)) return *known;
        return this->emplace_back(std::string(key), Value()).second;
    }
};

}  // namespace engine
