// Reads tables as spreadsheets export them, with the names of the columns in the first line.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace app {

class CSVReader {
public:
    enum class CSVFieldSeparator { comma = 0, semicolon = 1, colon = 2 };
    using Row = std::map<std::string, std::string, std::less<>>;  // column → cell

    // A short line leaves its last columns out. Nothing for a text without any line break.
    static std::vector<Row> Read(std::string_view data, CSVFieldSeparator csvFieldSeparator);
};

}  // namespace app
