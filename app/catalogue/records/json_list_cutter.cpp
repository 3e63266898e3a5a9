/*
 * Walks once through a JSON text with a single position that moves only forward. The constructor
 * goes through the members up to the wanted list, and each call of Next then cuts one element and
 * the comma behind it. Once the text is found damaged, nothing more is cut and no continuation is
 * taken.
 */
#include "app/catalogue/records/json_list_cutter.h"

#include <algorithm>

namespace app {

JsonListCutter::JsonListCutter(std::string json, std::string_view listName)
    : text(std::move(json)), name(listName) {
    FindList();
}

void JsonListCutter::FindList() {
    damaged = !SkipMark('{');
    while (!damaged && SkipBlanks() != '}') {
        const std::string_view member = CutString();
        damaged = damaged || !SkipMark(':');
        if (damaged) return;
        // A list that is null is passed over like other members, so Next has nothing to give and
        // the document still counts as whole.
        if (member == name && SkipBlanks() != 'n') {  // null is no list, but no mistake either
            insideList = SkipMark('[');
            damaged = !insideList;
            return;
        }
        CutValue();
        if (!SkipMark(',')) damaged = damaged || SkipBlanks() != '}';
    }
}

bool JsonListCutter::GoOnIn(std::string& longer) {
    // Only the part already cut has to agree, since the position must mean the same place in the
    // new text.
    if (!insideList || damaged || longer.compare(0, position, text, 0, position) != 0) return false;
    text = std::move(longer);
    return true;
}

std::vector<engine::JsonView> JsonListCutter::Next() {
    if (!insideList || damaged) return {};
    if (SkipMark(']')) {
        insideList = false;
        return {};
    }
    std::vector<engine::JsonView> element = engine::ViewFirstJson(std::string_view(text).substr(position));
    if (element.empty()) {
        element.emplace_back().text = CutValue();
    } else {
        position += element.front().text.size();
    }
    // An element counts only when a comma or the closing bracket follows: in "[12, 3" the 3 is
    // dropped, as the number may have been broken off.
    if (!SkipMark(',') && SkipBlanks() != ']') damaged = true;
    if (damaged) element.clear();
    return element;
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
    // A backslash is stepped over together with the character behind it, so an escaped quote
    // doesn't end the string.
    const size_t start = position;
    while (position < text.size() && text[position] != '"') position += text[position] == '\\' ? 2 : 1;
    if (position >= text.size()) {
        damaged = true;
        return {};
    }
    return std::string_view(text).substr(start, position++ - start);
}

// Only finds where the value ends: whoever reads it finds out whether it is a good one.
std::string_view JsonListCutter::CutValue() {
    const char first = SkipBlanks();
    const size_t start = position;
    if (first == '"') {
        CutString();
    } else if (first == '{' || first == '[') {
        SkipNested();
    } else if (std::string_view("-0123456789tfn").find(first) != std::string_view::npos) {
        position = std::min(text.find_first_of(",]} \t\r\n", position), text.size());
    }
    // No progress means that no value starts here, as in {"a":}.
    damaged = damaged || position == start;
    return std::string_view(text).substr(start, position - start);
}

void JsonListCutter::SkipNested() {
    int depth = 0;
    do {
        if (position >= text.size()) {
            damaged = true;
            return;
        }
        const char c = text[position];
        if (c == '"') {
            CutString();
            continue;
        }
        // Both kinds of bracket share one count, so "[}" passes as closed. Brackets within strings
        // never get here, as CutString skips them.
        if (c == '{' || c == '[') ++depth;
        if (c == '}' || c == ']') --depth;
        ++position;
    } while (depth > 0 && !damaged);
}

}  // namespace app
