/*
 * Holds the texts written in the sources against the embedded table, reading the source files as
 * plain text. One test compares literals that follow a known key with the table's Spanish text;
 * the other compares the keys found between quotes with the ids of the rows, in both directions.
 * Files with "_test." in their name are skipped, so a key that only a test mentions doesn't count
 * as used.
 */
#include "embedded/TEXTS.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <set>

#include "app/core/texts/csv_reader.h"

namespace app::test {
namespace {

using testing::IsEmpty;
using Keys = std::set<std::string, std::less<>>;

constexpr std::string_view LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZ_", DIGITS = "0123456789";

// "POP_00", or what keys begin with that end with a colour or a country: "CTY_".
bool IsKey(std::string_view word) {
    const size_t letters = std::min(word.find_first_not_of(LETTERS), word.size());
    // The underscore counts among the letters, so "POP_00" gives 4 and has just digits behind;
    // "CTY_" gives 4 with nothing behind. "UI_" gives 3 and is refused.
    return letters > 3 && word[letters - 1] == '_' && word.find_first_not_of(DIGITS, letters) == word.npos;
}

Keys KeysIn(const std::filesystem::path& folder) {
    Keys keys;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string name = file.path().filename().string();
        if (!file.is_regular_file() || name.find("_test.") != name.npos) continue;
        std::ifstream stream(file.path());
        std::string word;
        // Splitting at every quote also yields the code between literals; IsKey drops it, so
        // nothing needs to be parsed.
        while (std::getline(stream, word, '"')) {
            if (IsKey(word)) keys.insert(word);
        }
    }
    return keys;
}

std::vector<CSVReader::Row> Table() {
    return CSVReader::Read(std::string(embedded::TEXTS), CSVReader::CSVFieldSeparator::comma);
}

// The literal that begins at a place of the code, with all that continue it.
std::string LiteralAt(const std::string& code, size_t place) {
    std::string text;
    while (place < code.size() && code[place] == '"') {
        for (++place; code[place] != '"'; ++place) {
            // An escaped quote doesn't end the literal and loses its backslash; other escapes stay
            // as written.
            if (code[place] == '\\' && code[place + 1] == '"') ++place;
            text += code[place];
        }
        // Adjacent literals are one text in C++, so the loop goes on if the next thing is a quote.
        place = code.find_first_not_of(" \n", place + 1);
    }
    return text;
}

// Where a key stands before a text, both say the same.
TEST(Texts, TheCodesOwnTextsAreThoseOfTheTable) {
    std::map<std::string, std::string> table;
    for (const CSVReader::Row& row : Table())
        if (!row.at("id").empty()) table[row.at("id")] = row.at("spanish");
    size_t compared = 0;
    for (const auto& file :
         std::filesystem::recursive_directory_iterator(std::filesystem::path(ZELMORA_SOURCES) / "app")) {
        const std::string name = file.path().filename().string();
        if (!file.is_regular_file() || name.find("_test.") != name.npos) continue;
        std::ifstream stream(file.path());
        const std::string code{std::istreambuf_iterator(stream), {}};
        for (size_t i = code.find('"'); i != code.npos; i = code.find('"', i + 1)) {
            const std::string key = code.substr(i + 1, std::min(code.find('"', i + 1), code.size()) - i - 1);
            const size_t behind = i + key.size() + 2;
            if (!table.contains(key) || code[behind] != ',') continue;
            const std::string own = LiteralAt(code, code.find_first_not_of(" \n", behind + 1));
            if (own.empty() || table.contains(own)) continue;  // one of several keys
            EXPECT_EQ(own, table[key]) << key << " in " << name;
            ++compared;
        }
    }
    // Without this the test would also pass if the search no longer found a single pair.
    EXPECT_GT(compared, 0u);
}

TEST(Texts, TheTableHasTheKeysThatAreUsedAndNoOthers) {
    const std::filesystem::path sources = ZELMORA_SOURCES;
    Keys used;
    for (const char* folder :
         {"app", "cloud", "web/src", "content/settings", "content/projects", "content/style"})
        used.merge(KeysIn(sources / folder));
    Keys missing = used, unused;
    for (const CSVReader::Row& row : Table()) {
        const std::string& key = row.at("id");
        missing.erase(key);
        // "CTY_ES" gives "CTY_", which stands for keys put together at run time. An id without an
        // underscore gives an empty family, as npos + 1 is 0, and that matches nothing.
        const std::string family = key.substr(0, key.find('_') + 1);
        if (!key.empty() && !used.contains(key) && !used.contains(family)) unused.insert(key);
        missing.erase(family);
    }
    EXPECT_THAT(missing, IsEmpty());
    EXPECT_THAT(unused, IsEmpty());
}

}  // namespace
}  // namespace app::test
