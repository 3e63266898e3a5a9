#include "app/core/texts/character.h"
#include "app/core/utils.h"
#include "engine/math/random.h"

namespace app {

std::string Utils::GetAnUID() {
    constexpr std::string_view SYMBOLS = "abcdef0123456789";
    std::string id(10, ' ');
    for (char& symbol : id) symbol = SYMBOLS[static_cast<size_t>(engine::Random::Below(16))];
    return id;
}

namespace {

bool IsWhiteSpace(char32_t c) {
    return c == ' ' || (c >= '\t' && c <= '\r') || c == 0x85 || c == 0xA0 || c == 0x1680 ||
           (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
           c == 0x3000;
}

bool StaysInFileName(char32_t c) {
    return (c >= '0' && c <= ':') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '(' ||
           c == ')' || IsWhiteSpace(c);
}

}  // namespace

engine::Bytes Utils::ConvertStringToBytes(const std::string& param) {
    return {param.begin(), param.end()};
}

void Utils::ValidateFileNameChars(std::string& renderName) {
    std::string valid;
    size_t length = 0;
    for (size_t i = 0; i < renderName.size(); i += length) {
        const char32_t c = CharacterAt(renderName, i, length);
        if (const char letter = LetterWithoutAccents(c)) {
            valid += letter;
        } else if (StaysInFileName(c)) {
            valid.append(renderName, i, length);
        }
    }
    renderName = valid;
}

std::string Utils::RandomString(int length) {
    static constexpr std::string_view CHARACTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string text;
    for (int i = 0; i < length; ++i) {
        text += CHARACTERS[static_cast<size_t>(engine::Random::Below(static_cast<int>(CHARACTERS.size())))];
    }
    return text;
}

void Utils::OpenURL(const std::string& url) {
    engine::Host::Current().device.OpenAddress(url);
}

}  // namespace app
