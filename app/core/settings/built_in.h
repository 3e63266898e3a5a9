// Reads what content/ has built into the application.
#pragma once

#include <stdexcept>

#include "engine/io/record_json.h"

namespace app {

// The text was written by us: a mistake there must show at once.
template <class T>
T ReadBuiltIn(std::string_view text) {
    auto read = engine::ReadJson<T>(text);
    if (!read) throw std::logic_error("Built-in content: " + read.error);
    return std::move(read.value);
}

}  // namespace app
