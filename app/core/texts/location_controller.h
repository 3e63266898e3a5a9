// The texts of the interface, by key, in the user's language. "Location" means a localised text here.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/core/texts/csv_reader.h"
#include "app/core/texts/system_language.h"
#include "engine/host.h"
#include "engine/time/event.h"

namespace app {

class LocationController {
public:
    // Fetches the table's text and calls back with it, or with null when that has failed.
    using Download = std::function<void(std::function<void(const engine::Bytes*)> onAnswer)>;

    explicit LocationController(Download download);
    ~LocationController();
    LocationController(const LocationController&) = delete;
    LocationController& operator=(const LocationController&) = delete;
    // The running application's table; null before there is one.
    static LocationController* Current() { return current; }

    SystemLanguage m_currentLocale = SystemLanguage::English;
    // The user's own, which the texts may lack.
    SystemLanguage Wanted() const { return wanted == SystemLanguage::Unknown ? m_currentLocale : wanted; }
    struct Language {
        SystemLanguage language;
        std::string name;  // as its speakers call it
    };
    // That people can choose from.
    const std::vector<Language>& Languages() const { return languages; }

    bool isProduction = false;           // who writes the table wants to hear of faults that users need not
    engine::Event<> OnProcessLocations;  // a table has been applied

    std::string GetLocation(std::string_view id) const;  // empty when the key has no text
    bool IsLocationLoaded(std::string_view id) const;

    // Also keeps a copy on the device.
    void DownloadLocalizationDB(std::function<void(const std::string&)> onComplete,
                                std::function<void(const std::string&)> onError);
    std::string GetCSV() const;  // that copy, or nothing
    // Takes the texts of the present language from what is at hand: those that came with the application,
    // then that copy.
    void ProcessKnownLocations();
    // Takes the texts of the present language from a table. Keys without one keep the text they have.
    void ProcessCurrentLocations(const std::string& csvData);

private:
    static void Store(const std::string& table);
    void Take(std::string_view table);
    void TakeLanguages(const CSVReader::Row& names);

    static inline LocationController* current = nullptr;
    Download download;
    SystemLanguage wanted = SystemLanguage::Unknown;  // a later table may have it where earlier ones don't
    std::vector<Language> languages;
    std::map<std::string, std::string, std::less<>> m_currentLocations;
};

}  // namespace app
