#include "engine/io/culture.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace engine {

static bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

// --- Numbers ---

// Digits without a point, which stands after the first `whole` of them: 12.5 is "125" and 2, 0.05 is "5" and
// -1.
struct Decimal {
    std::string digits;
    int whole = 0;
};

// From the shortest text that reads back the same, since people round what they see: 2.675 is 2.68 to them.
static Decimal ToDecimal(double number) {
    const std::string text = fmt::format("{}", std::fabs(number));
    const size_t exponent = std::min(text.find('e'), text.size()), point = std::min(text.find('.'), exponent);
    Decimal decimal{text.substr(0, exponent), static_cast<int>(point)};
    if (point < exponent) decimal.digits.erase(point, 1);
    if (exponent < text.size()) decimal.whole += std::atoi(text.c_str() + exponent + 1);
    const size_t zeros = std::min(decimal.digits.find_first_not_of('0'), decimal.digits.size());
    decimal.digits.erase(0, zeros);
    decimal.whole -= static_cast<int>(zeros);
    return decimal;
}

static void Round(Decimal& decimal, int places) {
    const int kept = decimal.whole + places;
    if (kept >= static_cast<int>(decimal.digits.size())) return;
    const bool up = kept >= 0 && decimal.digits[kept] >= '5';
    decimal.digits.resize(std::max(kept, 0));
    if (!up) return;
    int last = kept - 1;
    while (last >= 0 && decimal.digits[last] == '9') decimal.digits[last--] = '0';
    if (last >= 0) {
        ++decimal.digits[last];
    } else {
        decimal.digits.insert(0, 1, '1');
        ++decimal.whole;
    }
}

static char DigitAt(const Decimal& decimal, int place) {
    return place >= 0 && place < static_cast<int>(decimal.digits.size()) ? decimal.digits[place] : '0';
}

std::string WriteNumber(double number, std::string_view pattern, const Culture& culture) {
    if (!std::isfinite(number)) return fmt::format("{}", number);
    const size_t start = std::min(pattern.find_first_of("0#"), pattern.find(".0"));
    if (start == std::string_view::npos) return std::string(pattern);
    const size_t end = std::min(pattern.find_first_not_of("0#,.", start), pattern.size());
    const std::string_view form = pattern.substr(start, end - start);
    const size_t point = std::min(form.find('.'), form.size());
    const std::string_view whole = form.substr(0, point),
                           fraction = form.substr(std::min(point + 1, form.size()));

    Decimal decimal = ToDecimal(number);
    Round(decimal, static_cast<int>(fraction.size()));

    const size_t firstZero = std::min(whole.find('0'), whole.size());
    const int least =
        static_cast<int>(std::count(whole.begin() + static_cast<long>(firstZero), whole.end(), '0'));
    const bool hasGroups = whole.find(',') != std::string_view::npos;
    std::string text;
    for (int left = std::max(decimal.whole, least); left > 0; --left) {
        text += DigitAt(decimal, decimal.whole - left);
        if (hasGroups && left > 1 && left % 3 == 1) text += culture.groupMark;
    }

    std::string places;
    for (int i = 0; i < static_cast<int>(fraction.size()); ++i) places += DigitAt(decimal, decimal.whole + i);
    const size_t lastZero = fraction.rfind('0');
    const size_t needed = lastZero == std::string_view::npos ? 0 : lastZero + 1;
    while (places.size() > needed && places.back() == '0') places.pop_back();
    if (!places.empty()) text += culture.decimalPoint + places;

    const bool isNegative = number < 0 && text.find_first_of("123456789") != std::string::npos;
    return (isNegative ? "-" : "") + std::string(pattern.substr(0, start)) + text +
           std::string(pattern.substr(end));
}

std::string WriteNumber(float number, const Culture& culture) {
    std::string text = fmt::format("{}", number);
    std::replace(text.begin(), text.end(), '.', culture.decimalPoint);
    return text;
}

std::optional<double> ReadNumber(std::string_view text, const Culture& culture) {
    const size_t first = text.find_first_not_of(" \t\r\n"), last = text.find_last_not_of(" \t\r\n");
    if (first == std::string_view::npos) return {};
    text = text.substr(first, last - first + 1);

    // The same number as the C library reads it, which would also take words and other number systems.
    std::string plain;
    size_t at = 0, group = 0;
    bool hasGroups = false;
    const auto takeSign = [&] {
        if (at < text.size() && (text[at] == '-' || text[at] == '+')) plain += text[at++];
    };
    const auto takeDigits = [&] {
        const size_t start = at;
        while (at < text.size() && IsDigit(text[at])) plain += text[at++];
        return at - start;
    };

    takeSign();
    size_t digits = group = takeDigits();
    while (group > 0 && group <= 3 && at < text.size() && text[at] == culture.groupMark) {
        hasGroups = true;
        ++at;
        group = takeDigits();
        if (group != 3) return {};
    }
    if (hasGroups && group != 3) return {};
    if (at < text.size() && text[at] == culture.decimalPoint) {
        plain += '.';
        ++at;
        digits += takeDigits();
    }
    if (digits == 0) return {};
    if (at < text.size() && (text[at] == 'e' || text[at] == 'E')) {
        plain += text[at++];
        takeSign();
        if (takeDigits() == 0) return {};
    }
    if (at != text.size()) return {};
    const double number = std::strtod(plain.c_str(), nullptr);
    if (!std::isfinite(number)) return {};
    return number;
}

// --- Dates ---

namespace {

struct DatePart {
    std::string_view name;
    int std::tm::*field;
    int offset;  // what people count from
    int lowest, highest;
};

constexpr DatePart DATE_PARTS[] = {
    {"yyyy", &std::tm::tm_year, 1900, 1, 9999}, {"MM", &std::tm::tm_mon, 1, 1, 12},
    {"dd", &std::tm::tm_mday, 0, 1, 31},        {"HH", &std::tm::tm_hour, 0, 0, 23},
    {"hh", &std::tm::tm_hour, 0, 1, 12},        {"mm", &std::tm::tm_min, 0, 0, 59},
    {"ss", &std::tm::tm_sec, 0, 0, 59},
};

const DatePart* PartAt(std::string_view pattern) {
    for (const DatePart& part : DATE_PARTS) {
        if (pattern.starts_with(part.name)) return &part;
    }
    return nullptr;
}

int DaysIn(int month, int year) {
    constexpr int DAYS[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    const bool isLeap = (year % 4 == 0 && year % 100 != 0) || year % 400 == 0;
    return DAYS[month] + (month == 1 && isLeap ? 1 : 0);
}

}  // namespace

std::string WriteDate(const std::tm& date, std::string_view pattern) {
    std::string text;
    while (!pattern.empty()) {
        if (pattern.starts_with("tt")) {
            text += date.tm_hour < 12 ? "AM" : "PM";
            pattern.remove_prefix(2);
        } else if (const DatePart* part = PartAt(pattern)) {
            int value = date.*part->field + part->offset;
            if (part->name == "hh") value = (value + 11) % 12 + 1;
            text += fmt::format("{:0{}}", value, part->name.size());
            pattern.remove_prefix(part->name.size());
        } else {
            text += pattern[0];
            pattern.remove_prefix(1);
        }
    }
    return text;
}

std::optional<std::tm> ReadDate(std::string_view text, std::string_view pattern) {
    std::tm date{};
    date.tm_mday = 1;
    date.tm_isdst = -1;
    bool isTwelveHours = false, isAfternoon = false;
    while (!pattern.empty()) {
        if (pattern.starts_with("tt")) {
            if (!text.starts_with("AM") && !text.starts_with("PM")) return {};
            isAfternoon = text[0] == 'P';
            text.remove_prefix(2);
            pattern.remove_prefix(2);
            continue;
        }
        const DatePart* part = PartAt(pattern);
        if (!part) {
            if (text.empty() || text[0] != pattern[0]) return {};
            text.remove_prefix(1);
            pattern.remove_prefix(1);
            continue;
        }
        const size_t length = part->name.size();
        const std::string digits(text.substr(0, length));
        if (digits.size() < length || !std::all_of(digits.begin(), digits.end(), IsDigit)) return {};
        const int value = std::atoi(digits.c_str());
        if (value < part->lowest || value > part->highest) return {};
        date.*part->field = value - part->offset;
        isTwelveHours |= part->name == "hh";
        text.remove_prefix(length);
        pattern.remove_prefix(length);
    }
    if (isTwelveHours) date.tm_hour = date.tm_hour % 12 + (isAfternoon ? 12 : 0);
    if (!text.empty() || date.tm_mday > DaysIn(date.tm_mon, date.tm_year + 1900)) return {};
    return date;
}

std::tm LocalTime(std::time_t seconds) {
    std::tm time{};
    localtime_r(&seconds, &time);
    return time;
}

}  // namespace engine
