/*
 * Percent-encodes a text byte by byte and passes only plain ASCII symbols through, so a UTF-8
 * letter becomes one escape for each of its bytes.
 */
#include "engine/io/url.h"

namespace engine {

static bool IsPlain(char symbol) {
    return (symbol >= 'a' && symbol <= 'z') || (symbol >= 'A' && symbol <= 'Z') ||
           (symbol >= '0' && symbol <= '9') ||
           std::string_view("-_.~").find(symbol) != std::string_view::npos;
}

std::string UrlEncoded(std::string_view text) {
    constexpr char DIGITS[] = "0123456789ABCDEF";
    std::string encoded;
    for (const char symbol : text) {
        // Unsigned, so that the byte 0xC3 splits into 12 and 3 and gives "%C3".
        const auto byte = static_cast<unsigned char>(symbol);
        if (IsPlain(symbol)) {
            encoded += symbol;
        } else {
            encoded.append({'%', DIGITS[byte >> 4], DIGITS[byte & 15]});
        }
    }
    return encoded;
}

}  // namespace engine
