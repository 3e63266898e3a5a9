/*
 * Splits a form's text at "&" and "=" and decodes the percent signs, refusing the whole text at
 * the first thing that isn't sound. Form::Parse and DecodePath share Decode and differ in what a
 * plus means: a space in a form, itself in a path.
 */
#include "cloud/form.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace cloud {

namespace {

constexpr size_t MOST_FIELDS = 200;

int DigitOf(char letter) {
    if (letter >= '0' && letter <= '9') return letter - '0';
    // Makes a capital small: 'A' is 0x41 and becomes 0x61.
    letter |= 0x20;
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
}

std::optional<std::string> Decode(std::string_view text, char forPlus) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '%') {
            decoded += text[i] == '+' ? forPlus : text[i];
            continue;
        }
        // Both digits have to be there: "%41" gives 4 * 16 + 1 = 65, an "A", while "%4" at the end
        // refuses the text.
        if (i + 2 >= text.size() || DigitOf(text[i + 1]) < 0 || DigitOf(text[i + 2]) < 0) return std::nullopt;
        decoded += static_cast<char>(DigitOf(text[i + 1]) * 16 + DigitOf(text[i + 2]));
        i += 2;
    }
    return decoded;
}

// dump() throws a type_error for a string that isn't valid UTF-8.
bool IsUtf8(const std::string& text) {
    try {
        (void)nlohmann::json(text).dump();
        return true;
    } catch (const nlohmann::json::type_error&) {
        return false;
    }
}

}  // namespace

std::optional<Form> Form::Parse(std::string_view text) {
    Form form;
    while (!text.empty()) {
        const std::string_view field = text.substr(0, text.find('&'));
        // Takes the "&" along; the last field has none, hence the min.
        text.remove_prefix(std::min(text.size(), field.size() + 1));
        if (field.empty()) continue;
        const size_t equals = field.find('=');
        auto name = Decode(field.substr(0, equals), ' ');
        // A field without "=" has an empty value.
        auto value = Decode(equals == std::string_view::npos ? "" : field.substr(equals + 1), ' ');
        if (!name || !value || form.fields.size() == MOST_FIELDS) return std::nullopt;
        if (!IsText(*name) || !IsText(*value) || form.Has(*name)) return std::nullopt;
        form.fields.emplace_back(std::move(*name), std::move(*value));
    }
    return form;
}

bool Form::Has(const std::string& name) const {
    return std::any_of(fields.begin(), fields.end(), [&](const auto& field) { return field.first == name; });
}

std::string Form::Get(const std::string& name) const {
    for (const auto& [key, value] : fields) {
        if (key == name) return value;
    }
    return "";
}

std::optional<std::string> DecodePath(std::string_view text) {
    return Decode(text, '+');
}

// SQLite ends a text at a zero, and others may at other signs. People write only line breaks and tabs.
bool IsText(const std::string& text) {
    // As unsigned, the bytes of letters beyond ASCII are above 0x7F and pass; as signed they could
    // count as less than a space.
    return IsUtf8(text) && std::none_of(text.begin(), text.end(), [](unsigned char letter) {
               return (letter < ' ' && letter != '\n' && letter != '\r' && letter != '\t') || letter == 0x7F;
           });
}

}  // namespace cloud
