#include "app/core/texts/csv_reader.h"

#include <algorithm>

namespace app {

namespace {

constexpr std::string_view QUOTE = "\"";

// A line break is any of CR LF, LF CR, LF and CR.
std::vector<std::string_view> SplitLines(std::string_view text) {
    std::vector<std::string_view> lines;
    size_t start = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\n' && text[i] != '\r') continue;
        lines.push_back(text.substr(start, i - start));
        const char other = text[i] == '\n' ? '\r' : '\n';
        if (i + 1 < text.size() && text[i + 1] == other) ++i;
        start = i + 1;
    }
    lines.push_back(text.substr(start));
    return lines;
}

// Only a separator with an even number of quotes behind it divides cells: the others are within a quoted
// text.
std::vector<std::string_view> SplitCells(std::string_view line, char separator) {
    std::vector<std::string_view> cells;
    bool isOutside = std::count(line.begin(), line.end(), QUOTE[0]) % 2 == 0;
    size_t start = 0;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] == QUOTE[0]) isOutside = !isOutside;
        if (line[i] != separator || !isOutside) continue;
        cells.push_back(line.substr(start, i - start));
        start = i + 1;
    }
    cells.push_back(line.substr(start));
    return cells;
}

std::string_view WithoutQuotes(std::string_view cell) {
    const size_t first = cell.find_first_not_of(QUOTE);
    if (first == std::string_view::npos) return {};
    return cell.substr(first, cell.find_last_not_of(QUOTE) - first + 1);
}

}  // namespace

std::vector<CSVReader::Row> CSVReader::Read(std::string_view data, CSVFieldSeparator csvFieldSeparator) {
    if (data.starts_with("\xEF\xBB\xBF")) data.remove_prefix(3);  // the mark some programs begin UTF-8 with
    const char separator = ",;:"[static_cast<int>(csvFieldSeparator)];
    const auto lines = SplitLines(data);
    const auto header = SplitCells(lines[0], separator);
    std::vector<Row> rows;
    for (size_t i = 1; i < lines.size(); ++i) {
        const auto cells = SplitCells(lines[i], separator);
        Row& row = rows.emplace_back();
        for (size_t j = 0; j < std::min(header.size(), cells.size()); ++j) {
            row[std::string(header[j])] = WithoutQuotes(cells[j]);
        }
    }
    return rows;
}

}  // namespace app
