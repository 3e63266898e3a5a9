/*
 * Cuts the elements of one named list out of a JSON object as text, without parsing them. The
 * constructor moves just past the list's opening bracket, and each Next() gives one more element
 * until the end or the first damage. The views point into the cutter's own text and last no longer
 * than it.
 */
#include "app/catalogue/json_list_cutter.h"

namespace app {

JsonListCutter::JsonListCutter(std::string json, std::string_view listName) : text(std::move(json)) {
    FindList(listName);
}

void JsonListCutter::FindList(std::string_view listName) {
    damaged = !SkipMark('{');
    while (!damaged && SkipBlanks() != '}') {
        const std::string_view name = CutString();
        damaged = damaged || !SkipMark(':');
        if (damaged) return;
        // A value of another kind under this name is skipped like any other member; without a
        // match nothing is damaged, but Next() has nothing to give.
        if (name == listName && SkipBlanks() == '[') {
            ++position;
            insideList = true;
            return;
        }
        CutValue();
        if (!SkipMark(',')) damaged = damaged || SkipBlanks() != '}';
    }
}

std::optional<std::string_view> JsonListCutter::Next() {
    if (!insideList || damaged) return {};
    if (SkipMark(']')) {
        insideList = false;
        return {};
    }
    const std::string_view element = CutValue();
    if (!SkipMark(',') && SkipBlanks() != ']') damaged = true;
    return damaged ? std::nullopt : std::optional(element);
}

char JsonListCutter::SkipBlanks() {
    position = std::min(text.find_first_not_of(" \t\r\n", position), text.size());
    return position < text.size() ? text[position] : '\0';
}

bool JsonListCutter::SkipMark(char mark) {
    if (SkipBlanks() != mark) return false;
    ++position;
    return true;
}

// What lies between the quotes, with its escapes.
std::string_view JsonListCutter::CutString() {
    if (!SkipMark('"')) {
        damaged = true;
        return {};
    }
    const size_t start = position;
    while (position < text.size() && text[position] != '"') position += text[position] == '\\' ? 2 : 1;
    // An escape takes two characters, so a backslash at the very end puts position one past the
    // text: hence >= and not ==.
    if (position >= text.size()) {
        damaged = true;
        return {};
    }
    return std::string_view(text).substr(start, position++ - start);
}

// Only finds where the value ends: whoever reads it finds out whether it is a good one.
std::string_view JsonListCutter::CutValue() {
    SkipBlanks();
    const size_t start = position;
    int depth = 0;
    while (!damaged) {
        const char c = position < text.size() ? text[position] : '\0';
        if (c == '"') {
            CutString();
            continue;
        }
        // These marks end the value only outside nested ones: in {"a":[1,2]} depth goes 1, 2, 1,
        // 0, and the comma after it ends it.
        if (depth == 0 && (c == ',' || c == ']' || c == '}')) break;
        if (c == '\0') damaged = true;
        if (c == '{' || c == '[') ++depth;
        if (c == '}' || c == ']') --depth;
        ++position;
    }
    if (position == start) damaged = true;
    return std::string_view(text).substr(start, position - start);
}

}  // namespace app
