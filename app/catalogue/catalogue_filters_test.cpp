/*
 * Fills the shared DataProvider with small catalogues and checks which records its filters and
 * searches leave, and in what order. Most tests compare the ids in the current list, while a small
 * browser logs that list at each event to show when it was announced. Without a retailer all is
 * settled within the call. With a TestRetailer the furniture list grows only as the test answers,
 * so the order of the Answer calls is part of each case.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/catalogue/test_catalogue.h"
#include "app/ui/events/network_events.h"
#include "headless/application.h"

namespace app {
namespace {

using testing::ElementsAre;

class CatalogueFiltersTest : public testing::Test {
protected:
    // What the browser sees: the list each time it has changed.
    struct Browser : engine::Object {
        // One entry for each event, with the ids shown at that time. An empty string is an event
        // with an empty list, which differs from no event.
        std::vector<std::string> log;
        void Show(ObjectType) { log.push_back(Ids(DataProvider::Instance().currentObjectData->objects)); }
    };

    // Sofa1 and sofa2 share a model, so sofa1 is the main variant and sofa2 isn't. The vase
    // carries the word for props. Upper and lower case are mixed on purpose in words and brands.
    CatalogueFiltersTest() {
        NetworkEvents::OnObjectsLoaded.Add(&browser, &Browser::Show);
        const std::string sofa = R"("name":"Sofá ÁGORA","brand":"ORV","low":{"model3D_id":"m"})";
        store.DeserializeObjectsJson(TestList("objects")
                                         .Add("sofa1", {"Objeto", "Sofás"}, sofa)
                                         .Add("sofa2", {"objeto", "sofás"}, R"("low":{"model3D_id":"m"})")
                                         .Add("lamp", {"techo"}, R"("brand":"tolm")")
                                         .Add("vase", {"objeto", "atrezo", "sofás"})
                                         .Json());
    }

    // Reads the list straight after the call, so the result is complete only without a retailer or
    // when it answers at once.
    std::string Filter(const std::vector<std::string>& words, bool mixedSearch = false,
                       bool removeVariants = false) {
        store.FilterObjects(words, ObjectType::FURNITURE, mixedSearch, removeVariants);
        return Ids(store.currentObjectData->objects);
    }
    std::string Search(const std::string& text, bool removeVariants = false) {
        store.FilterObjectsBySearch(text, ObjectType::FURNITURE, removeVariants);
        return Ids(store.currentObjectData->objects);
    }

    // Made first, as the browser and the store come to life within it.
    headless::Application application;
    Browser browser;
    DataProvider& store = DataProvider::Instance();
};

TEST_F(CatalogueFiltersTest, FiltersFurnitureByWords) {
    // The vase has this word too but is a prop, and those show only when asked for, as two lines
    // further down from here with "atrezo".
    EXPECT_EQ(Filter({"objeto"}), "sofa1 sofa2");
    EXPECT_EQ(Filter({"OBJETO", "SOFÁS"}), "sofa1 sofa2");
    EXPECT_EQ(Filter({"sofas"}), "") << "accents count";
    EXPECT_EQ(Filter({"sofá"}), "") << "so do whole words";
    EXPECT_EQ(Filter({"objeto", "atrezo"}), "vase");
    // No words means no restriction, apart from props, which stay hidden.
    EXPECT_EQ(Filter({}), "sofa1 sofa2 lamp");
    // Any word is enough now. "objeto" is ignored, so the sofas come in by "sofás" and the lamp by
    // "techo".
    EXPECT_EQ(Filter({"objeto", "techo", "sofás"}, true), "sofa1 sofa2 lamp");
    // The ignored word was the only one, which leaves nothing to match.
    EXPECT_EQ(Filter({"objeto"}, true), "");
    EXPECT_EQ(Filter({"objeto"}, false, true), "sofa1");
    // Given in lower case, as the filter expects, though the sofa's brand is "ORV". Sofa2 has no
    // brand and goes as well.
    store.settedBrandsFilters = {"orv"};
    EXPECT_EQ(Filter({}), "sofa1");
    // The filters above worked on lists of their own; the full one still has everything, the vase
    // included.
    EXPECT_EQ(Ids(store.allObjectsData->objects), "sofa1 sofa2 lamp vase");
}

TEST_F(CatalogueFiltersTest, SearchesFurnitureByText) {
    EXPECT_EQ(Search("ágora"), "sofa1");
    EXPECT_EQ(Search("AGORA"), "sofa1");
    EXPECT_EQ(Search("a\u0301gora"), "sofa1") << "its accent is a character of its own";
    // A search goes by text rather than by category, so it finds the prop as well.
    EXPECT_EQ(Search("SOFÁS"), "sofa1 sofa2 vase");
    EXPECT_EQ(Search("sofa2", true), "sofa2") << "a single find isn't folded away";
    // Three are found this time, so the variant sofa2 is folded away.
    EXPECT_EQ(Search("sofás", true), "sofa1 vase");
}

TEST_F(CatalogueFiltersTest, FindsWhatPeopleMeanTheBestFirst) {
    store.DeserializeObjectsJson(TestList("objects")
                                     .Add("a", {"objeto", "mesas de comedor"}, R"("name":"Sierra")")
                                     .Add("b", {"objeto", "sillas"}, R"("name":"Silla Ribera, azul")")
                                     .Add("c", {"objeto", "lamparas de pie"}, R"("name":"Faro")")
                                     .Add("d", {"objeto", "bano"}, R"("name":"Lavabo")")
                                     .Add("e", {"objeto", "estanterias"}, R"("name":"Estantería Trama")")
                                     .Add("f", {"objeto", "asientos"}, R"("name":"Mesa con silla")")
                                     .Json());
    // Plurals, order, case, accents and extra blanks don't matter, but all the words must be met
    // by one product: "silla baño" finds nothing although each word has a match. "iluminación" is
    // in no product and comes from the menu's names.
    const std::pair<const char*, const char*> searches[] = {
        {"mesa comedor", "a"}, {"  comedor   MESAS ", "a"}, {"silla azul", "b"},
        {"ribera silla", "b"}, {"iluminación", "c"},        {"baño", "d"},
        {"estanteria", "e"},   {"estantería", "e"},         {"mesa", "f a"},
        {"silla baño", ""},    {"lámpara pie", "c"},        {"%", ""}};
    for (const auto& [text, found] : searches) EXPECT_EQ(Search(text), found) << text;

    // From here on the list waits for this retailer's answers.
    TestRetailer retailer;
    Search("mesa");
    // The second best answers first; f has to be put in before it.
    retailer.Answer("a", true);
    retailer.Answer("f", true);
    EXPECT_EQ(browser.log.back(), "f a") << "in whatever order the answers come";
}

TEST_F(CatalogueFiltersTest, FurnitureGrowsWithTheRetailersAnswers) {
    TestRetailer retailer;
    Filter({});
    // Asked in the order of the catalogue. The vase was filtered out and so isn't asked about.
    EXPECT_THAT(retailer.asked, ElementsAre("sofa1", "sofa2", "lamp"));
    retailer.Answer("sofa1", true);
    retailer.Answer("sofa2", false);
    retailer.Answer("sofa1", true);  // some answer twice
    retailer.Answer("lamp", true);
    // Two events for four answers: the unavailable sofa2 waited silently until lamp came, and the
    // repeated answer for sofa1 changed nothing.
    EXPECT_THAT(browser.log, ElementsAre("sofa1", "sofa1 sofa2 lamp"));

    browser.log.clear();
    Filter({"objeto", "sofás"});
    retailer.Answer("sofa2", false);
    retailer.Answer("sofa1", false);
    // Nothing is available, so a single event with an empty list comes after the last answer, and
    // none after the first.
    EXPECT_THAT(browser.log, ElementsAre(""));

    browser.log.clear();
    Filter({"techo"});
    // Replaces the list of the filter before its question about the lamp has been answered.
    Search("ágora");
    retailer.Answer("lamp", true);  // too late
    retailer.Answer("sofa1", false);
    // The search shows sofa1 although it is unavailable, and the lamp's late answer leaves no
    // trace.
    EXPECT_THAT(browser.log, ElementsAre("sofa1"));

    Filter({"techo"});
    // No new query was started, yet the current list is another one. An answer that was added to
    // it regardless would put a second lamp into the full catalogue.
    store.currentObjectData = store.allObjectsData;  // the browser shows everything
    retailer.Answer("lamp", true);
    EXPECT_EQ(Ids(store.allObjectsData->objects), "sofa1 sofa2 lamp vase");
}

TEST_F(CatalogueFiltersTest, AnswersThatComeAtOnceAreShownAtOnce) {
    // Answers within the call, before the next product is asked about.
    struct : TestRetailer {
        void ValidateObjectStatus(const Product& product,
                                  std::function<void(const Product&)> onCompleted) override {
            product->isAvailable = true;
            onCompleted(product);
        }
    } retailer;
    Filter({});
    // One event with the whole list rather than three with a growing one.
    EXPECT_THAT(browser.log, ElementsAre("sofa1 sofa2 lamp"));
}

TEST_F(CatalogueFiltersTest, FiltersMaterialsByTheirSecondWord) {
    // One list holds all kinds; the first word decides whether a material goes to the floors, the
    // baseboards or the paints.
    store.DeserializeConstructiveMaterialsJson(TestList("materialsInfo")
                                                   .Add("oak", {"suelo", "Madera"})
                                                   .Add("tile", {"suelo", "piedra"})
                                                   .Add("plain", {"suelo"})
                                                   .Add("red", {"pintura", "pared"})
                                                   .Add("strip", {"rodapie", "madera"})
                                                   .Add("white", {"rodapie", "lacado"})
                                                   .Json());
    store.FilterFloor({"suelo", "madera"}, ObjectType::FLOOR);
    EXPECT_EQ(Ids(store.currentFloorData->materialsInfo), "oak");
    // A single word names no family, so all floors are shown, even the one without a second word.
    store.FilterFloor({"suelo"}, ObjectType::FLOOR);
    EXPECT_EQ(Ids(store.currentFloorData->materialsInfo), "oak tile plain");
    store.FilterFloorBySearch("PIEDRA", ObjectType::FLOOR);
    EXPECT_EQ(Ids(store.currentFloorData->materialsInfo), "tile");
    // The search replaced only the current list.
    EXPECT_EQ(Ids(store.allFloorData->materialsInfo), "oak tile plain");
    store.FilterWallBaseboard({"rodapie", "madera"}, ObjectType::WALL_BASEBOARD);
    EXPECT_EQ(Ids(store.currentWallBaseboardData->materialsInfo), "strip");
    store.FilterWallBaseboardBySearch("LACADO", ObjectType::WALL_BASEBOARD);
    EXPECT_EQ(Ids(store.currentWallBaseboardData->materialsInfo), "white");
    // The wall paint was kept apart and isn't touched by the filters for floors and baseboards.
    EXPECT_EQ(Ids(store.allPaintMaterialsData->materialsInfo), "red");
}

TEST_F(CatalogueFiltersTest, FiltersConstructionElementsAndBoxes) {
    // Both doors have the same model, which makes door2 a variant of door1.
    const std::string model = R"("low":{"model3D_id":"m"})";
    store.DeserializeConstructiveObjectsJson(
        TestList("objects").Add("door1", {"puerta"}, model).Add("door2", {"puerta"}, model).Json());
    store.FilterConstructiveElements({"PUERTA"}, ObjectType::CONSTRUCTIVE_ELEMENT, true);
    EXPECT_EQ(Ids(store.currentConstructiveElementsData->objects), "door1");
    // The doors have no names and their word is "puerta", so they are found by their ids.
    store.FilterConstructiveElementsBySearch("door", ObjectType::CONSTRUCTIVE_ELEMENT, false);
    EXPECT_EQ(Ids(store.currentConstructiveElementsData->objects), "door1 door2");

    EXPECT_EQ(Ids(store.currentVexaObjectsList->objectVexa), "cubo-suelo cubo-techo cubo-pared")
        << "built in";
    // Both words must fit, and case doesn't matter.
    store.FilterVexaObjectsElements({"cubo", "Pared"}, ObjectType::VEXA_OBJECT);
    EXPECT_EQ(Ids(store.currentVexaObjectsList->objectVexa), "cubo-pared");
    store.FilterVexaObjectsBySearch("techo", ObjectType::VEXA_OBJECT);
    EXPECT_EQ(Ids(store.currentVexaObjectsList->objectVexa), "cubo-techo");
}

// --- Whether a category has anything to show ---

TEST_F(CatalogueFiltersTest, AsksTheRetailerUntilSomethingIsInStock) {
    // The chair lacks the wanted word and must not be asked about. The other three have it, once
    // with a capital.
    store.DeserializeObjectsJson(TestList("objects")
                                     .Add("chair", {"objeto"})
                                     .Add("first", {"objeto", "mesas"})
                                     .Add("last", {"Mesas"})
                                     .Add("more", {"mesas"})
                                     .Json());
    TestRetailer retailer;
    const auto isThereAny = store.IsThereAnyElements({"mesas"}, ObjectType::FURNITURE);
    // One question at a time: the next goes out only after a no, which spares the retailer
    // needless ones.
    EXPECT_THAT(retailer.asked, ElementsAre("first"));
    retailer.Answer("first", false);
    // The search goes on in a later frame, not within the answer, so frames have to pass before
    // the next question can be seen.
    application.Frames();
    EXPECT_THAT(retailer.asked, ElementsAre("first", "last"));
    retailer.Answer("last", true);
    application.Frames();
    ASSERT_FALSE(isThereAny.IsPending());
    // The yes for "last" settles it, so "more" is never asked about.
    EXPECT_TRUE(isThereAny.Get());
}

TEST_F(CatalogueFiltersTest, KnowsWhichCategoriesHaveSomething) {
    // An answer that is still pending counts as no, so a true result also shows that it was there
    // at once.
    const auto check = [&](const std::vector<std::string>& words, ObjectType type = ObjectType::FURNITURE) {
        const auto answer = store.IsThereAnyElements(words, type);
        return !answer.IsPending() && answer.Get();
    };
    EXPECT_TRUE(check({"objeto", "sofás"})) << "no retailer, so everything is in stock";
    // Both words exist, but no product has the two together.
    EXPECT_FALSE(check({"objeto", "techo"}));
    EXPECT_TRUE(check({"atrezo"}));
    EXPECT_FALSE(check({"puerta"}, ObjectType::CONSTRUCTIVE_ELEMENT));
    EXPECT_FALSE(check({}, ObjectType::WALL));
    // A type without a list to look in is an error of the caller, unlike a list that is merely
    // empty.
    EXPECT_THROW(check({}, ObjectType::DOOR), std::out_of_range);

    TestRetailer retailer;
    EXPECT_TRUE(check({"atrezo"})) << "props need no stock";
    // Not even a question is sent, so the yes doesn't depend on the retailer.
    EXPECT_TRUE(retailer.asked.empty());
}

}  // namespace
}  // namespace app
