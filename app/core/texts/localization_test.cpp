/*
 * Exercises the path of a text from a CSV table to the user: parsing, choice of language, the copy
 * on the device, and the helpers that alerts and input checks use. The fixture stands in for the
 * server and collects the log, so that tests can check both what is shown and what is reported.
 * Its controller becomes the current one when it is constructed, which is how Localized and the
 * alerts find the tables that a test applies.
 */
#include <gmock/gmock.h>

#include "app/core/texts/csv_reader.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/location_controller.h"
#include "app/core/texts/text_restriction.h"
#include "engine/io/files.h"
#include "engine/time/log.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::Bytes;
using engine::Files;
using engine::Folder;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

class LocalizationTest : public testing::Test {
protected:
    LocalizationTest() {
        // The lambda writes to this fixture's log, so the destructor has to put the former sink
        // back before that vector is gone.
        engine::Log::sink = [this](engine::LogLevel, std::string_view text) { log.emplace_back(text); };
    }
    ~LocalizationTest() override { engine::Log::sink = previousSink; }

    // Sets the locale directly and leaves the controller's wanted language alone, so only
    // ProcessKnownLocations brings that one into play.
    void Process(const std::string& table, SystemLanguage language) {
        texts.m_currentLocale = language;
        texts.ProcessCurrentLocations(table);
    }

    // Member initialisers run before the constructor's body, so this still gets the sink that was
    // set before the test.
    std::function<void(engine::LogLevel, std::string_view)> previousSink = engine::Log::sink;
    std::vector<std::string> log;
    headless::Application device;
    std::optional<std::string> answer;  // of the server
    // Answers at once, within the call to the download. No answer becomes a null pointer, whereas
    // an empty answer is a valid pointer to no bytes; the controller treats the first as a failure
    // and the second as a table.
    LocationController texts{[this](auto onAnswer) {
        const Bytes bytes = answer ? Bytes(answer->begin(), answer->end()) : Bytes();
        onAnswer(answer ? &bytes : nullptr);
    }};
};

// In the first table the later of the two columns "a" wins, the fifth cell of a line with four
// columns is dropped, and the quotes around a heading stay part of its name. "\r\n", "\n\r" and
// "\r" each count as one line break, and the last of them still opens a row, whose id is empty.
TEST_F(LocalizationTest, TablesAreReadAsSpreadsheetsWriteThem) {
    const auto read = [](std::string_view text) {
        return CSVReader::Read(text, CSVReader::CSVFieldSeparator::comma);
    };
    // Commas within quotes, doubled quotes, short and long lines, a repeated column, a quoted column.
    EXPECT_THAT(read("id,a,a,\"b\"\r\n1,\"x, y\",\"\"\"z\"\" w\",4,5\n\r2\r"),
                ElementsAre(ElementsAre(Pair("\"b\"", "4"), Pair("a", "z\"\" w"), Pair("id", "1")),
                            ElementsAre(Pair("id", "2")), ElementsAre(Pair("id", ""))));
    EXPECT_THAT(read("no line break"), IsEmpty());
    EXPECT_THAT(read(""), IsEmpty());
    EXPECT_THAT(CSVReader::Read("a;b\n1,5;2", CSVReader::CSVFieldSeparator::semicolon),
                ElementsAre(ElementsAre(Pair("a", "1,5"), Pair("b", "2"))));
}

TEST_F(LocalizationTest, KeysKeepTheirTextWhereALanguageHasNone) {
    const std::string table = "id,english,spanish\nA,\"Hi, you\",Hola\nB,Bye,\n,lost,perdido";
    Process(table, SystemLanguage::German);
    // The table has no German column, so the controller itself has moved to English.
    EXPECT_EQ(texts.m_currentLocale, SystemLanguage::English);
    EXPECT_EQ(texts.GetLocation("A"), "Hi, you");
    EXPECT_THAT(log, ElementsAre("CSV ID not found"));

    log.clear();
    texts.isProduction = true;
    // Spanish has no text for B, so the English one from the first pass stays. In production the
    // row without an id is no longer logged, but the missing text still is.
    Process(table, SystemLanguage::Spanish);
    EXPECT_EQ(texts.GetLocation("A"), "Hola");
    EXPECT_EQ(texts.GetLocation("B"), "Bye");
    EXPECT_THAT(log, ElementsAre("CSV location not found: B in column Spanish"));
    EXPECT_FALSE(texts.IsLocationLoaded("C"));
    EXPECT_EQ(texts.GetLocation("C"), "");
}

TEST_F(LocalizationTest, ATableWithoutRowsOnlyTellsThatItIsDone) {
    struct Popup {
        int refreshed = 0;
        void Refresh() { ++refreshed; }
    } popup;
    texts.OnProcessLocations.Add(&popup, &Popup::Refresh);
    // The first text yields no rows at all; the second has a line break and so yields a row, but
    // no id column. Both must leave the locale as it was and still raise the event.
    for (const char* table : {"", "<html>\n<p>Sign in to this network"}) {
        popup.refreshed = 0;
        Process(table, SystemLanguage::German);
        EXPECT_EQ(texts.m_currentLocale, SystemLanguage::German);
        EXPECT_EQ(popup.refreshed, 1);
    }
}

TEST_F(LocalizationTest, TheDeviceKeepsTheLatestTable) {
    const std::string old = "id,english\nA,a\nB,b", fresh = "id,english\nA,a\nB,c";
    const struct {
        std::optional<std::string> stored, answer, expected;
    } cases[] = {
        {{}, fresh, fresh},
        {old, fresh, fresh},
        {fresh, fresh, fresh},
        {old, {}, old},
        {old, "", old},
        {{}, "Service unavailable", {}},  // else no later table would ever replace it
        {old, "<html>\n<p>Sign in to this network", old},
    };
    for (const auto& [stored, sent, expected] : cases) {
        if (stored) {
            Files::WriteText(Folder::Persistent, "sheet/loc.zm", *stored);
        } else {
            Files::Delete(Folder::Persistent, "sheet/loc.zm");
        }
        answer = sent;
        // "never" marks a callback that hasn't run, since both may be called with an empty text:
        // onComplete for an empty answer, onError for none.
        std::string completed = "never", failed = "never";
        texts.DownloadLocalizationDB([&](const std::string& table) { completed = table; },
                                     [&](const std::string& nothing) { failed = nothing; });
        EXPECT_EQ(Files::ReadText(Folder::Persistent, "sheet/loc.zm"), expected)
            << sent.value_or("no answer");
        EXPECT_EQ(completed, sent.value_or("never"));
        EXPECT_EQ(failed, sent ? "never" : "");
        EXPECT_EQ(texts.GetCSV(), expected.value_or(""));
    }
    // Only the second case replaces a different copy. The first has nothing to replace, the third
    // gets the same table again, and the others bring nothing that is worth storing.
    EXPECT_THAT(log, ElementsAre("New version saved!"));

    // What can't be stored is shown all the same.
    Files::Delete(Folder::Persistent, "sheet");
    // A file with the folder's name makes the write fail; the table must still reach onComplete.
    Files::WriteText(Folder::Persistent, "sheet", "in the way of the folder");
    answer = fresh;
    bool isCompleted = false;
    texts.DownloadLocalizationDB([&](const std::string&) { isCompleted = true; }, nullptr);
    EXPECT_TRUE(isCompleted);
}

TEST_F(LocalizationTest, EveryLanguageIsAtHandWhateverTheDeviceKeeps) {
    const auto signIn = [&](SystemLanguage language) {
        texts.m_currentLocale = language;
        texts.ProcessKnownLocations();
        return texts.GetLocation("LOG_12");
    };
    EXPECT_EQ(signIn(SystemLanguage::English), "Sign in");
    EXPECT_EQ(signIn(SystemLanguage::Spanish), "Entrar");
    EXPECT_THAT(log, IsEmpty());

    // The stored copy is applied after the built-in table, so its text for the same key wins.
    Files::WriteText(Folder::Persistent, "sheet/loc.zm", "id,spanish,english\nLOG_12,Pasar,Come in");
    EXPECT_EQ(signIn(SystemLanguage::English), "Come in");

    Files::WriteText(Folder::Persistent, "sheet/loc.zm", "id,english,german\nLOG_12,Come in,Anmelden");
    EXPECT_EQ(signIn(SystemLanguage::German), "Anmelden") << "a language that has come after the application";
    // French is in neither table, so English is used, but the controller remembers that French was
    // wanted. The table with a French column below therefore switches to it without being asked
    // again.
    EXPECT_EQ(signIn(SystemLanguage::French), "Come in");
    EXPECT_EQ(texts.m_currentLocale, SystemLanguage::English);
    texts.ProcessCurrentLocations("id,english,french\nLOG_12,Come in,Entrer");
    EXPECT_EQ(texts.GetLocation("LOG_12"), "Entrer") << "or after the first page";
}

TEST_F(LocalizationTest, AlertsChangeAllTheirTextsOrNone) {
    Process("id,english\nT,Title\nM,Two\\nlines\nB,Go", SystemLanguage::English);
    AlertPopupLocalization alert("Título", "Mensaje", "Vale");
    // Two of the three keys have a text, yet the title must stay as it was built in.
    alert.Localize("T", "M", "missing");
    EXPECT_EQ(alert.LocalizedTitle, "Título");
    alert.Localize("T", "M", "B");
    EXPECT_EQ(alert.LocalizedTitle + alert.LocalizedMessage + alert.LocalizedBtnDescription,
              "TitleTwo\nlinesGo");
    EXPECT_EQ(Localized("missing", "Enviar"), "Enviar");
}

TEST_F(LocalizationTest, RefusedFieldsSayWhyInTheUsersLanguage) {
    using Method = TextRestrictionMethod;
    // No table has been applied yet, so this is the built-in text.
    EXPECT_EQ(TextRestriction::RestrictionFailText(Method::AlphanumericSpace),
              "El  texto solo debe contener letras, números y espacios");
    Process("id,english\nERR_09,Digits and points", SystemLanguage::English);
    EXPECT_EQ(TextRestriction::RestrictionFailText(Method::Float), "Digits and points");
    EXPECT_EQ(TextRestriction::RestrictionFailText(Method::None), "");
}

}  // namespace
}  // namespace app
