// Numbers in what clients and people write.
#pragma once

#include <charconv>
#include <cstdint>
#include <optional>
#include <string_view>

namespace cloud {

// A whole number from 0 on; nothing when the text is anything else.
inline std::optional<int64_t> ParseNumber(std::string_view text) {
    uint64_t number = 0;
    const char* textEnd = text.data() + text.size();
    const auto [end, error] = std::from_chars(text.data(), textEnd, number);
    if (error != std::errc() || end != textEnd || number > INT64_MAX) return std::nullopt;
    return static_cast<int64_t>(number);
}

}  // namespace cloud
