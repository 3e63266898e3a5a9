// What reading something from outside gives: a value, or the reason why there is none.
#pragma once

#include <string>
#include <utility>

namespace engine {

template <class Value>
struct Result {
    Value value{};
    std::string error;  // for the log; empty when all went well

    static Result Failed(std::string reason) { return {{}, std::move(reason)}; }
    explicit operator bool() const { return error.empty(); }
    const Value* operator->() const { return &value; }
    const Value& operator*() const { return value; }
};

}  // namespace engine
