/*
 * Checks how the catalogue store turns the server's JSON lists into records found by id, and what
 * it keeps when an answer is damaged, repeated or comes in pieces. The tests of lists pass text
 * straight to the store and then look at its public lists and lookups. Short lists are there when
 * the call returns; long ones need application.Frames() to go on.
 */
#include "app/catalogue/data_provider.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/catalogue/test_catalogue.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::Routines;
using testing::ElementsAre;

class DataProviderTest : public testing::Test {
protected:
    // Made first and destroyed last, as members follow their order here, so the server never
    // outlives the application.
    headless::Application application;
    TestServer server;
    DataProvider& store = DataProvider::Instance();
};

TEST_F(DataProviderTest, ShowsWhatIsForHomeAndFindsItById) {
    const std::string model = R"("low":{"model3D_id":"m"})";
    std::string list = TestList("objects")
                           .Add("a", {"objeto"}, model)
                           .Add("b", {"objeto"}, model)
                           .Add("b", {"decoracion"})
                           .Json();
    // find() gives the first match alone, so just "a" stops being for home; both records called
    // "b" stay, hence "b b".
    list.replace(list.find("home"), 4, "pro");
    store.DeserializeObjectsJson(list);
    EXPECT_EQ(Ids(store.allObjectsData->objects), "b b");
    EXPECT_EQ(store.currentObjectData, store.allObjectsData);
    EXPECT_EQ(store.FindObjectJson("b")->filters.subType.front(), "objeto") << "the first of an id";
    EXPECT_EQ(Ids(store.FindObjectJson("b")->GetAssetVariants()), "a") << "a variant that isn't for home";
    EXPECT_FALSE(store.FindObjectJson("a") || store.FindConstructiveObjectJson("b"));
}

TEST_F(DataProviderTest, SortsMaterialsOfRoomsByTheirWords) {
    // The two records that pair "pared" with "pintura" aren't walls: with the capital it is a
    // paint, in small letters it is in none of the four lists. "suelo y pared" is in two.
    store.DeserializeConstructiveMaterialsJson(TestList("materialsInfo")
                                                   .Add("floor", {"Suelo", "madera"})
                                                   .Add("paint", {"Pintura", "pared"})
                                                   .Add("neither", {"pared", "pintura"})
                                                   .Add("both", {"suelo y pared"})
                                                   .Add("baseboard", {"rodapie"})
                                                   .Add("none", {})
                                                   .Json());
    EXPECT_EQ(Ids(store.allFloorData->materialsInfo), "floor both");
    EXPECT_EQ(Ids(store.allWallData->materialsInfo), "both");
    EXPECT_EQ(Ids(store.allWallBaseboardData->materialsInfo), "baseboard");
    EXPECT_EQ(Ids(store.allPaintMaterialsData->materialsInfo), "paint");

    // Both lists now hold a "floor": looking among object materials must give the very record that
    // rooms use.
    store.DeserializeMaterialsJson(TestList("materialsInfo").Add("floor", {}).Add("oak", {}).Json());
    EXPECT_EQ(store.FindObjectMaterialJson("floor"), store.FindMaterialConstructiveJson("floor"));
    EXPECT_TRUE(store.FindObjectMaterialJson("oak"));
    const auto late = std::make_shared<MaterialJson>();
    late->_id = "late";
    store.AddObjectMaterialJson(late);
    EXPECT_EQ(store.FindObjectMaterialJson("late"), late);
}

TEST_F(DataProviderTest, ReadsLongListsOverSeveralFrames) {
    // Two and a half frames' worth: an allowance of 100 would make 250 records, read as 100, 100
    // and 50. Both lists need five allowances, so the second can't be complete with the first.
    constexpr size_t COUNT = ReadingAllowance::RECORDS_A_FRAME * 5 / 2;
    TestList list("objects");
    for (size_t i = 0; i < COUNT; ++i) list.Add(std::to_string(i), {"objeto"});
    store.DeserializeObjectsJson(list.Json());
    store.DeserializeConstructiveObjectsJson(list.Json());
    application.Frames();
    EXPECT_TRUE(store.allObjectsData->objects.empty());
    application.Frames(2);
    EXPECT_EQ(store.allObjectsData->objects.size(), COUNT);
    EXPECT_TRUE(store.allConstructiveElementsData->objects.empty())
        << "the lists share what a frame may take";
    application.Frames(3);
    EXPECT_EQ(store.allConstructiveElementsData->objects.size(), COUNT);
    EXPECT_EQ(store.FindObjectJson(std::to_string(COUNT - 1)), store.allObjectsData->objects.back());
}

TEST_F(DataProviderTest, WhatHasComeOfAListIsNotReadAgain) {
    int damagedRecords = 0;
    // The sink is shared and this one writes to a local variable, so the usual one must be back
    // before the test ends.
    const auto usualLog = std::exchange(engine::Log::sink, [&](auto, std::string_view line) {
        damagedRecords += line.starts_with("Left out a record");
    });
    // 2002 records, one of them unreadable for its cut-off "tru", which leaves the 2001 expected
    // below.
    const auto listOf = [](const std::string& first) {
        TestList list("objects");
        list.Add(first, {"objeto"}).Add("damaged", {}, R"("low": tru)");
        for (int i = 0; i < 2000; ++i) list.Add(std::to_string(i), {"objeto"});
        return list.Json();
    };
    const std::string list = listOf("sofa");
    // A quarter, a half and all but the last character of one answer. Apart from the added brace,
    // each piece begins with the piece before it, so the damaged record, second in the list, would
    // be logged again if reading started over.
    for (const size_t begun : {list.size() / 4, list.size() / 2, list.size() - 1}) {
        store.ReadObjectsAhead(list.substr(0, begun) + "}");
        application.Frames();
    }
    EXPECT_EQ(damagedRecords, 1);
    EXPECT_TRUE(store.allObjectsData->objects.empty()) << "until all are there";
    store.DeserializeObjectsJson(list);
    EXPECT_EQ(damagedRecords, 1);
    EXPECT_EQ(store.allObjectsData->objects.size(), 2001u);
    EXPECT_EQ(store.allObjectsData->objects.front()->_id, "sofa");

    // None of these is how the "table" list begins, so what was read ahead has to be dropped for
    // the new list.
    const std::string half = list.substr(0, list.size() / 2);
    for (const std::string& brokenOff : {half, std::string("<html>"), std::string("{}")}) {
        store.ReadObjectsAhead(brokenOff);
        store.DeserializeObjectsJson(listOf("table"));
        EXPECT_EQ(store.allObjectsData->objects.size(), 2001u) << "another attempt has brought another list";
        EXPECT_EQ(store.allObjectsData->objects.front()->_id, "table");
    }
    engine::Log::sink = usualLog;
}

TEST_F(DataProviderTest, AnAnswerThatCannotBeReadChangesNothing) {
    // With a record there beforehand, a refused answer can be told from an empty list.
    const std::string good = TestList("objects").Add("good", {}).Json();
    store.DeserializeObjectsJson(good);
    for (const std::string bad :
         {"", "Bad gateway", "[]", R"({"objects": })", R"({"objects": <html>})",
          R"({"objects": {"error": "busy"}})", R"({"other": <html>})",
          R"({"objects": [{"_id":"a"}, {"_id":})", R"({"objects": [{"_id":"a"} {"_id":"b"}]})",
          R"({"objects": [{"_id":"a]})", R"({"objects": ["\)"}) {
        store.DeserializeObjectsJson(bad);
        EXPECT_EQ(Ids(store.allObjectsData->objects), "good") << bad;
    }
    // These do replace the list. Brackets and escaped quotes inside strings end nothing, elements
    // that aren't objects are passed over, and a record with "tru" is lost alone. A list that is
    // missing or null counts as empty, not as a failure.
    const std::pair<std::string, std::string> readable[] = {
        {R"({"count": {"a": [1, "]}"]}, "objects" : [ {"_id":"\"]}","platform":["home"]} , null, 7 ] , "x": 1})",
         "\"]}"},
        {R"({"objects": [{"_id":"a","platform":["home"]}, {"_id":tru}, {"_id":"b","platform":["home"]}]})",
         "a b"},
        {R"({"other": []})", ""},
        {R"({"objects": null})", ""},
    };
    for (const auto& [text, ids] : readable) {
        store.DeserializeObjectsJson(text);
        EXPECT_EQ(Ids(store.allObjectsData->objects), ids) << text;
    }
}

TEST_F(DataProviderTest, TheFirstModelOfAnIdStays) {
    // Returns what the store holds for "m" after loading: the second call brings "second.obj" and
    // still gets "first.obj".
    const auto load = [&](const std::string& file) {
        const std::string models = R"({"model3dsInfo": [{"_id": "m", "low": ")" + file + "\"}]}";
        store.DeserializeModel3dFilesFromJson(models);
        return store.FindModel3dJSon("m")->low;
    };
    EXPECT_EQ(load("first.obj"), "first.obj");
    EXPECT_EQ(load("second.obj"), "first.obj");
    EXPECT_FALSE(store.FindModel3dJSon("n"));
}

TEST_F(DataProviderTest, KnowsBrandsWhateverTheirCase) {
    const std::string storage = ConfigurationInstaller::Instance().GetInstallSettings().FILE_STORAGE_URL;
    const auto icon = engine::Texture::FromColor(engine::Color::White());
    server.pictures[storage + "/orv.png"] = icon;
    store.DeserializeBrandSettingsJson(
        R"({"brands": [{"brandID": "Orv", "brandName": "Orvalia", "iconURL": "/orv.png"},
                                                      {"brandID": "tolm", "iconURL": "/missing.png"}]})");
    EXPECT_EQ(store.GetBrandCompleteName("ORV"), "Orvalia");
    EXPECT_EQ(store.GetBrandCompleteName(""), "Atrezo (Zelmora)");
    // Here case does matter: the capitals stand for the house's own name, as the empty id does,
    // while an unknown id comes back as given.
    EXPECT_EQ(store.GetBrandCompleteName("ATREZO"), "Atrezo (Zelmora)");
    EXPECT_EQ(store.GetBrandCompleteName("atrezo"), "atrezo");
    EXPECT_EQ(store.GetBrandIcon("orV")->texture, icon);
    EXPECT_EQ(store.GetBrandIcon("orV")->pivot, engine::Vector2());
    EXPECT_FALSE(store.GetBrandIcon("tolm") || store.GetBrandIcon(""));
    store.DeserializeBrandSettingsJson("");
    EXPECT_EQ(store.GetBrandCompleteName("ORV"), "Orvalia");
}

TEST_F(DataProviderTest, ThumbnailsAreFetchedOnceARun) {
    server.pictures["picture"] = engine::Texture::FromColor(engine::Color::Black());
    MaterialJson oak;
    oak._id = "oak";
    oak.thumbnail = "picture";
    int arrived = 0;
    // Both tiles must be called back, though the second is served without another request.
    for (int tile = 0; tile < 2; ++tile) {
        oak.GetThumbnailFilterButtonTest(
            [&](const engine::Shared<engine::Sprite>& thumbnail) { arrived += thumbnail != nullptr; });
    }
    EXPECT_EQ(arrived, 2);
    EXPECT_THAT(server.asked, ElementsAre("materials/oak/picture"));

    MaterialJson pine = oak;
    pine._id = "pine";
    pine.GetThumbnailFilterButtonTest([](const auto&) {});
    EXPECT_EQ(server.asked.back(), "materials/pine/picture") << "its own, though the file is called the same";
}

}  // namespace
}  // namespace app
