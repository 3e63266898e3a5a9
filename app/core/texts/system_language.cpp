#include "app/core/texts/system_language.h"

#include <array>

namespace app {

namespace {

struct Known {
    const char* name;
    const char* code;
};
// In the order of the enumeration.
constexpr std::array<Known, 43> LANGUAGES{{
    {"Afrikaans", "af"},  {"Arabic", "ar"},          {"Basque", "eu"},
    {"Belarusian", "be"}, {"Bulgarian", "bg"},       {"Catalan", "ca"},
    {"Chinese", "zh"},    {"Czech", "cs"},           {"Danish", "da"},
    {"Dutch", "nl"},      {"English", "en"},         {"Estonian", "et"},
    {"Faroese", "fo"},    {"Finnish", "fi"},         {"French", "fr"},
    {"German", "de"},     {"Greek", "el"},           {"Hebrew", "he"},
    {"Hungarian", "hu"},  {"Icelandic", "is"},       {"Indonesian", "id"},
    {"Italian", "it"},    {"Japanese", "ja"},        {"Korean", "ko"},
    {"Latvian", "lv"},    {"Lithuanian", "lt"},      {"Norwegian", "no"},
    {"Polish", "pl"},     {"Portuguese", "pt"},      {"Romanian", "ro"},
    {"Russian", "ru"},    {"SerboCroatian", "sr"},   {"Slovak", "sk"},
    {"Slovenian", "sl"},  {"Spanish", "es"},         {"Swedish", "sv"},
    {"Thai", "th"},       {"Turkish", "tr"},         {"Ukrainian", "uk"},
    {"Vietnamese", "vi"}, {"ChineseSimplified", ""}, {"ChineseTraditional", ""},
    {"Unknown", ""},
}};

}  // namespace

std::string NameOf(SystemLanguage language) {
    return LANGUAGES.at(static_cast<size_t>(language)).name;
}

SystemLanguage LanguageFromCode(std::string_view code) {
    for (size_t i = 0; i < LANGUAGES.size(); ++i) {
        if (!code.empty() && code == LANGUAGES[i].code) return static_cast<SystemLanguage>(i);
    }
    return SystemLanguage::Unknown;
}

}  // namespace app
