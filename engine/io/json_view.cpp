/*
 * Finds where the values of a JSON text stand and reads single ones on demand. Viewer walks
 * through the text once and appends a JsonView per value, containers before their contents, so
 * that one flat vector holds the tree and span leads from a value to its neighbour. Rare cases,
 * such as escapes and exponents, are handed to ParseJson, which decides whether they are valid.
 * The methods of JsonView then move by pointer within that vector, so both the vector and the text
 * must still exist.
 */
#include "engine/io/json_view.h"

#include <algorithm>
#include <optional>

#include "engine/io/json.h"

namespace engine {

namespace {

using Kind = JsonView::Kind;

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

// --- Numbers ---

constexpr size_t EXACT_DIGITS = 15;  // so many fit into a double
constexpr ptrdiff_t LONGEST = 300;   // letters of a number that is surely none too large for one

// Numbers as most are written. Neither double has an error, so their quotient is rounded like the number.
std::optional<Json> ReadShortNumber(std::string_view text) {
    constexpr double POWERS[] = {1,   1e1, 1e2,  1e3,  1e4,  1e5,  1e6, 1e7,
                                 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14};
    const bool isNegative = text.starts_with('-');
    const std::string_view digits = text.substr(isNegative);
    // Relies on the text having passed ReadNumber. "-12.5" gives the digits "12.5", then all = 125
    // and decimals = 1, so 125 / 10 negated. The point counts as a letter and a digit stands
    // before it, so decimals is at most 13 and stays within POWERS.
    if (digits.size() > EXACT_DIGITS) return {};
    int64_t all = 0;
    size_t decimals = 0;
    for (size_t i = 0; i < digits.size(); ++i) {
        if (digits[i] == '.') {
            decimals = digits.size() - i - 1;
        } else if (IsDigit(digits[i])) {
            all = all * 10 + (digits[i] - '0');
        } else {
            // An exponent ends up here and is left to ParseJson by the caller.
            return {};
        }
    }
    if (!decimals) return isNegative ? Json(-all) : Json(static_cast<uint64_t>(all));
    const double number = static_cast<double>(all) / POWERS[decimals];
    // The sign comes last because a whole number has no negative zero, and "-0.0" would lose its
    // sign.
    return Json(isNegative ? -number : number);
}

// --- Finding all values ---

class Viewer {
public:
    explicit Viewer(std::string_view text) : next(text.data()), end(next + text.size()) {
        // A first guess with an upper limit, so that a long text of few values doesn't reserve
        // much. The vector may still grow and move.
        values.reserve(std::min<size_t>(text.size() / 8, 1000));
    }

    std::vector<JsonView> ViewFirst() { return ReadValue(0) ? std::move(values) : std::vector<JsonView>(); }
    std::vector<JsonView> View() {
        std::vector<JsonView> all = ViewFirst();
        // Peek also gives 0 for a zero byte within the text, so the end is compared as well.
        const bool isWhole = Peek() == '\0' && next == end;
        return isWhole ? std::move(all) : std::vector<JsonView>();
    }

private:
    std::string_view Since(const char* start) const { return {start, static_cast<size_t>(next - start)}; }

    // What follows the blanks; 0 at the end.
    char Peek() {
        while (next != end && (*next == ' ' || *next == '\n' || *next == '\r' || *next == '\t')) ++next;
        return next == end ? '\0' : *next;
    }
    bool Skip(char mark) {
        if (Peek() != mark) return false;
        ++next;
        return true;
    }

    // Appends the value's entry before those of its contents. {"a":[1,2]} gives five entries: the
    // object with span 5, the name with 1, the list with 3, and the two numbers with 1 each.
    bool ReadValue(size_t depth) {
        const char first = Peek();
        const char* const start = next;
        // An index, not a reference: reading the contents appends to values and may move them.
        const size_t place = values.size();
        values.emplace_back();
        Kind kind = Kind::Number;
        bool isGood;
        switch (first) {
            case '{':
            case '[':
                kind = first == '{' ? Kind::Object : Kind::List;
                // The outermost container has depth 0, so 200 levels are read and the next is
                // refused, as in ParseJson. This also bounds the recursion.
                isGood = depth < MAX_JSON_DEPTH && ReadInner(kind, depth + 1);
                break;
            case '"':
                kind = Kind::Text;
                isGood = ReadText(values[place].hasEscapes);
                break;
            case 't':
            case 'f':
                kind = Kind::Bool;
                isGood = ReadWord(first == 't' ? "true" : "false");
                break;
            case 'n':
                kind = Kind::Null;
                isGood = ReadWord("null");
                break;
            default:
                isGood = ReadNumber();
        }
        JsonView& value = values[place];
        value.kind = kind;
        value.text = Since(start);
        value.span = static_cast<uint32_t>(values.size() - place);
        return isGood;
    }

    bool ReadInner(Kind kind, size_t depth) {
        const char last = kind == Kind::Object ? '}' : ']';
        ++next;
        if (Skip(last)) return true;
        do {
            // A name is read as a value of its own, which is why it has an entry ahead of its
            // value. After a comma another value must follow: "[1,]" fails because no number
            // begins with a bracket.
            const bool isNamed = kind == Kind::List || (Peek() == '"' && ReadValue(depth) && Skip(':'));
            if (!isNamed || !ReadValue(depth)) return false;
        } while (Skip(','));
        return Skip(last);
    }

    bool ReadWord(std::string_view word) {
        // Letters directly after the word are not looked at here: in "nullx" the x fails where a
        // comma, a closing bracket or the end is expected.
        if (!std::string_view(next, end - next).starts_with(word)) return false;
        next += word.size();
        return true;
    }

    bool ReadText(bool& hasEscapes) {
        const char* const start = next++;
        for (;;) {
            SkipPlainLetters();
            if (next == end) return false;
            const auto byte = static_cast<unsigned char>(*next);
            if (byte == '"') break;
            if (byte < ' ') return false;
            if (byte >= 0x80) {
                if (!SkipLetter()) return false;
            } else {
                hasEscapes = true;
                // Steps over the backslash and the letter after it, so that an escaped quote
                // doesn't end the text. A backslash at the very end counts alone, or next would
                // pass end.
                next += end - next > 1 ? 2 : 1;
            }
        }
        ++next;
        // The loop only stepped over the escapes. ParseJson checks them, and String() can later
        // rely on that.
        return !hasEscapes || ParseJson(Since(start));
    }

    // Nearly all of a document.
    void SkipPlainLetters() {
        const char* at = next;
        while (at != end && *at >= ' ' && *at != '"' && *at != '\\') ++at;
        next = at;
    }

    // Of several bytes; false where they are no sound UTF-8.
    bool SkipLetter() {
        // Past the end this gives 0, which no later byte of a letter may be, so a letter cut short
        // is refused.
        const auto at = [this](int i) { return end - next > i ? static_cast<unsigned char>(next[i]) : 0; };
        const int first = at(0), second = at(1);
        const int length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
        const int least = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;  // else a shorter one would do
        const int most = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;   // surrogates; the last letter
        // First bytes below 0xC2 are either later bytes of a letter or would write plain ASCII in
        // two bytes. "é" is C3 A9: length 2, and A9 lies between 80 and BF.
        if (first < 0xC2 || first > 0xF4 || second < least || second > most) return false;
        for (int i = 2; i < length; ++i) {
            if ((at(i) & 0xC0) != 0x80) return false;
        }
        next += length;
        return true;
    }

    bool SkipDigits() {
        const char* const start = next;
        while (next != end && IsDigit(*next)) ++next;
        return next != start;
    }

    bool ReadNumber() {
        const char* const start = next;
        if (next != end && *next == '-') ++next;
        const bool beginsWithZero = next != end && *next == '0';
        if (beginsWithZero) ++next;
        // After a leading zero no digits are taken. In "012" the number ends after the 0, and the
        // 1 fails as a stray letter when the whole text is read.
        if (!beginsWithZero && !SkipDigits()) return false;
        if (next != end && *next == '.') {
            ++next;
            if (!SkipDigits()) return false;
        }
        const bool hasExponent = next != end && (*next | 0x20) == 'e';
        if (hasExponent) {
            ++next;
            if (next != end && (*next == '+' || *next == '-')) ++next;
            if (!SkipDigits()) return false;
        }
        const bool mayBeTooLarge = hasExponent || next - start > LONGEST;
        // 1e999 is written correctly but fits no double; ParseJson refuses it. Up to 300 letters
        // without an exponent stay below 1e300, which fits.
        return !mayBeTooLarge || ParseJson(Since(start));
    }

    const char* next;
    const char* const end;
    std::vector<JsonView> values;
};

}  // namespace

std::vector<JsonView> ViewJson(std::string_view text) {
    return Viewer(text).View();
}
std::vector<JsonView> ViewFirstJson(std::string_view text) {
    return Viewer(text).ViewFirst();
}

// --- One value ---

size_t JsonView::Count() const {
    size_t count = 0;
    for (const JsonView* one = Inner(); one != Next(); one = one->Next()) ++count;
    // An object's names are entries beside their values, so two steps make one member.
    return kind == Kind::Object ? count / 2 : count;
}

// For objects only: each step takes one entry as a name and the next as its value, then goes on
// behind whatever that value holds. A list's elements would be misread as names. A value without
// contents ends at once, as Inner() equals Next().
const JsonView* JsonView::Find(std::string_view name) const {
    for (const JsonView* one = Inner(); one != Next(); one = one[1].Next()) {
        // Without escapes the letters between the quotes are compared in place, which spares a
        // copy per name.
        const bool isIt =
            one->hasEscapes ? one->String() == name : one->text.substr(1, one->text.size() - 2) == name;
        if (isIt) return one + 1;
    }
    return nullptr;
}

std::string JsonView::String() const {
    // Numbers are read and written anew here, so "1.50" comes out as "1.5".
    if (kind != Kind::Text) return Plain().dump();
    return hasEscapes ? ParseJson(text).value.get<std::string>()
                      : std::string(text.substr(1, text.size() - 2));
}

Json JsonView::Plain() const {
    if (kind == Kind::Null) return nullptr;
    if (kind == Kind::Bool) return text == "true";
    if (kind == Kind::Text) return String();
    const std::optional<Json> number = ReadShortNumber(text);
    // Numbers with an exponent or more than 15 letters after the sign take the slower way.
    return number ? *number : ParseJson(text).value;
}

Json JsonView::Members() const {
    Json object = Json::object();
    auto& members = object.get_ref<Json::object_t&>();
    for (const JsonView* name = Inner(); name != Next(); name = name[1].Next()) {
        const JsonView& value = name[1];
        // Appended without a search, so members of the same name all stay, in the order of the
        // text.
        members.emplace_back(name->String(), value.kind == Kind::Object ? Json::object()
                                             : value.kind == Kind::List ? Json::array()
                                                                        : value.Plain());
    }
    return object;
}

}  // namespace engine
