/*
 * Keeps the texts of the interface by key and fills them from CSV tables: the built-in one first,
 * then the copy on the device or a table handed in. Each table goes through Take, which chooses
 * the language and overwrites only the keys that it has a text for, so later tables win and gaps
 * keep earlier texts. Downloading only stores the table and passes it to the caller; it shows up
 * once ProcessCurrentLocations or ProcessKnownLocations is called.
 */
#include "app/core/texts/location_controller.h"

#include "app/core/texts/lower_case.h"
#include "embedded/TEXTS.h"
#include "engine/io/files.h"
#include "engine/time/log.h"

namespace app {

using engine::Files;
using engine::Folder;
using engine::Log;

namespace {

constexpr const char *ID = "id", *LANGUAGE_NAMES = "LANG_01";
constexpr const char* CACHE_FILE = "sheet/loc.zm";

// The column of a language is headed by its name in lower case.
std::string ColumnOf(SystemLanguage language) {
    return LowerCase(NameOf(language));
}

// Returns a reference into the row, or to a static empty string, so the result must not outlive
// the row.
const std::string& CellOf(const CSVReader::Row& row, const std::string& column) {
    static const std::string NONE;
    const auto cell = row.find(column);
    return cell == row.end() ? NONE : cell->second;
}

}  // namespace

LocationController::LocationController(Download download) : download(std::move(download)) {
    current = this;
}

LocationController::~LocationController() {
    // A newer controller may have taken over in the meantime, and the end of an older one must not
    // clear it.
    if (current == this) current = nullptr;
}

std::string LocationController::GetLocation(std::string_view id) const {
    const auto found = m_currentLocations.find(id);
    return found == m_currentLocations.end() ? std::string() : found->second;
}

bool LocationController::IsLocationLoaded(std::string_view id) const {
    return m_currentLocations.count(id) > 0;
}

void LocationController::DownloadLocalizationDB(std::function<void(const std::string&)> onComplete,
                                                std::function<void(const std::string&)> onError) {
    // Captures the two callbacks but not the controller; that works because Store is static.
    download([onComplete = std::move(onComplete), onError = std::move(onError)](const engine::Bytes* answer) {
        if (!answer) return onError("");
        const std::string table(answer->begin(), answer->end());
        Store(table);
        onComplete(table);
    });
}

void LocationController::Store(const std::string& table) {
    // Whatever else a server may answer must not take the place of the texts.
    const auto rows = CSVReader::Read(table, CSVReader::CSVFieldSeparator::comma);
    if (rows.empty() || !rows[0].count(ID)) return;

    // Compared as a whole: who writes the table may change a text and nothing else.
    if (const auto cached = Files::ReadText(Folder::Persistent, CACHE_FILE)) {
        if (*cached == table) return;
        Log::Info("New version saved!");
    }
    if (!Files::WriteText(Folder::Persistent, CACHE_FILE, table)) {
        Log::Warning("The localisation table could not be stored");
    }
}

std::string LocationController::GetCSV() const {
    return Files::ReadText(Folder::Persistent, CACHE_FILE).value_or("");
}

void LocationController::ProcessKnownLocations() {
    std::string_view builtIn = embedded::TEXTS;
    while (builtIn.ends_with('\n')) builtIn.remove_suffix(1);  // else the rest is a text without a key
    // Noted before Take, which may switch m_currentLocale to English when the built-in table lacks
    // the language.
    wanted = m_currentLocale;
    Take(builtIn);
    ProcessCurrentLocations(GetCSV());
}

void LocationController::ProcessCurrentLocations(const std::string& csvData) {
    Take(csvData);
    OnProcessLocations.Raise();
}

void LocationController::Take(std::string_view table) {
    const auto rows = CSVReader::Read(table, CSVReader::CSVFieldSeparator::comma);
    // Whatever else a server may answer has neither texts nor languages.
    if (rows.empty() || !rows[0].count(ID)) return;
    // The wanted language is tried with each table, so German that fell back to English with the
    // built-in table returns once a copy has a "german" column.
    if (rows[0].count(ColumnOf(wanted))) m_currentLocale = wanted;
    if (!rows[0].count(ColumnOf(m_currentLocale))) m_currentLocale = SystemLanguage::English;
    const std::string column = ColumnOf(m_currentLocale);

    for (const CSVReader::Row& row : rows) {
        const std::string& id = CellOf(row, ID);
        const std::string& text = CellOf(row, column);
        // In this row each column holds the name of its own language, so the whole row is needed
        // and not just the present column.
        if (id == LANGUAGE_NAMES) TakeLanguages(row);
        if (id.empty()) {
            if (!isProduction) Log::Error("CSV ID not found");
        } else if (text.empty()) {
            Log::Error("CSV location not found: " + id + " in column " + NameOf(m_currentLocale));
        } else {
            m_currentLocations[id] = text;
        }
    }
}

void LocationController::TakeLanguages(const CSVReader::Row& names) {
    languages.clear();
    // Relies on the languages being numbered from 0 without gaps and on Unknown coming after them.
    // A language without a name in the row isn't offered.
    for (int i = 0; i < static_cast<int>(SystemLanguage::Unknown); ++i) {
        const auto language = static_cast<SystemLanguage>(i);
        const std::string& name = CellOf(names, ColumnOf(language));
        if (!name.empty()) languages.push_back({language, name});
    }
}

}  // namespace app
