#include "cloud/texts.h"

#include <algorithm>
#include <fstream>
#include <sstream>

#include "app/core/texts/csv_reader.h"

namespace cloud {

// For visitors whose own language isn't in the table, and for what isn't translated yet.
static const std::string COMMON = "english";

using Table = std::vector<app::CSVReader::Row>;

static Table ReadTable(const Service& service) {
    std::ifstream file(service.options.content / "texts/zelmora.csv");
    std::ostringstream text;
    text << file.rdbuf();
    return app::CSVReader::Read(text.str(), app::CSVReader::CSVFieldSeparator::comma);
}

// The application leaves a note of its language; without one the browser's counts, as it does there.
static std::string LanguageOf(const Call& call) {
    const std::string notes = call.Header("Cookie"), name = "language=";
    const size_t note = notes.find(name);
    const std::string language =
        note == std::string::npos ? call.Header("Accept-Language") : notes.substr(note + name.size());
    return language.empty() ? "es" : language.substr(0, 2);
}

Texts TextsFor(const Call& call, const Service& service) {
    const Table table = ReadTable(service);
    const auto codes =
        std::find_if(table.begin(), table.end(), [](const auto& row) { return row.at("id") == "LANG_00"; });
    const auto known =
        std::find_if(codes->begin(), codes->end(),
                     [code = LanguageOf(call)](const auto& cell) { return cell.second == code; });
    const std::string language = known == codes->end() ? COMMON : known->first;
    Texts texts;
    for (const std::string& column : {COMMON, language}) {
        for (const auto& row : table) {
            const auto text = row.find(column);
            if (text != row.end() && !text->second.empty()) texts[row.at("id")] = text->second;
        }
    }
    return texts;
}

}  // namespace cloud
