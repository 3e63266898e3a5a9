#include "app/core/base64.h"

namespace app {

namespace {

constexpr std::string_view DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string ToBase64(const engine::Bytes& data) {
    std::string text;
    text.reserve((data.size() + 2) / 3 * 4);
    for (size_t i = 0; i < data.size(); i += 3) {
        const auto byte = [&](size_t at) { return at < data.size() ? uint32_t{data[at]} : 0; };
        const uint32_t three = byte(i) << 16 | byte(i + 1) << 8 | byte(i + 2);
        text += DIGITS[three >> 18];
        text += DIGITS[three >> 12 & 63];
        text += i + 1 < data.size() ? DIGITS[three >> 6 & 63] : '=';
        text += i + 2 < data.size() ? DIGITS[three & 63] : '=';
    }
    return text;
}

std::optional<engine::Bytes> FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);

    engine::Bytes data;
    data.reserve(text.size() * 3 / 4);
    uint32_t bits = 0;
    int count = 0;
    for (const char c : text) {
        const size_t digit = DIGITS.find(c);
        if (digit == std::string_view::npos) return std::nullopt;
        bits = bits << 6 | static_cast<uint32_t>(digit);
        count += 6;
        if (count < 8) continue;
        count -= 8;
        data.push_back(static_cast<uint8_t>(bits >> count));
    }
    return data;
}

}  // namespace app
