#include "embedded/TEXTS.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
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
    return letters > 3 && word[letters - 1] == '_' && word.find_first_not_of(DIGITS, letters) == word.npos;
}

Keys KeysIn(const std::filesystem::path& folder) {
    Keys keys;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string name = file.path().filename().string();
        if (!file.is_regular_file() || name.find("_test.") != name.npos) continue;
        std::ifstream stream(file.path());
        std::string word;
        while (std::getline(stream, word, '"')) {
            if (IsKey(word)) keys.insert(word);
        }
    }
    return keys;
}

TEST(Texts, TheTableHasTheKeysThatAreUsedAndNoOthers) {
    const std::filesystem::path sources = ZELMORA_SOURCES;
    Keys used;
    for (const char* folder :
         {"app", "cloud", "web/src", "content/settings", "content/projects", "content/style"})
        used.merge(KeysIn(sources / folder));
    Keys missing = used, unused;
    for (const CSVReader::Row& row :
         CSVReader::Read(std::string(embedded::TEXTS), CSVReader::CSVFieldSeparator::comma)) {
        const std::string& key = row.at("id");
        missing.erase(key);
        const std::string family = key.substr(0, key.find('_') + 1);
        if (!key.empty() && !used.contains(key) && !used.contains(family)) unused.insert(key);
        missing.erase(family);
    }
    EXPECT_THAT(missing, IsEmpty());
    EXPECT_THAT(unused, IsEmpty());
}

}  // namespace
}  // namespace app::test
