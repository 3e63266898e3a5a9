/*
 * Checks how catalogue records link into variants, choose their sizes and texts, and come out of
 * JSON. The variant tests write records as short strings, which Products turns into a linked list,
 * and compare the ids that Ids takes back out, order included. The language test sets the locale
 * by hand and asks the same records again for each language.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/catalogue/records/material_json.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/catalogue/records/objects_from_json.h"
#include "app/core/texts/location_controller.h"
#include "engine/io/record_json.h"
#include "headless/application.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> Ids(const ObjectJsonList& objects) {
    std::vector<std::string> ids;
    for (const auto& one : objects) ids.push_back(one->_id);
    return ids;
}

// Records as "model:id", with a star behind the ids that the server flags as main variants.
ObjectsFromJSon Products(const std::vector<std::string>& descriptions) {
    ObjectsFromJSon list;
    for (const std::string& text : descriptions) {
        auto one = std::make_shared<ObjectJson>();
        const size_t colon = text.find(':');
        one->low.model3D_id = text.substr(0, colon);
        one->low.mainVariant = text.back() == '*';
        // The flag counts as 1 where a star has to be cut off: "m:b*" leaves 4 - 1 - 1 - 1 = 1
        // letter, "m:a" leaves 3 - 1 - 1 - 0 = 1.
        one->_id = text.substr(colon + 1, text.size() - colon - 1 - one->low.mainVariant);
        list.objects.push_back(one);
    }
    list.GenerateObjectJsonVariants();
    return list;
}

TEST(ObjectJsonTest, RecordsOfOneModelAreVariants) {
    struct Case {
        std::vector<std::string> records;
        std::vector<std::string> mains;
        std::vector<std::vector<std::string>> variants;
    };
    // In the second case the star makes b the main variant though a comes first, and x, alone with
    // its model, is main with nothing to list.
    const Case cases[] = {
        {{"m:a", "m:b", "m:c"}, {"a"}, {{"b", "c"}, {"c", "a"}, {"b", "a"}}},
        {{"m:a", "n:x", "m:b*"}, {"x", "b"}, {{"b"}, {}, {"a"}}},
        {{"m:a*"}, {"a"}, {{}}},
        {{":a", ":b"}, {"a", "b"}, {{}, {}}},  // no model is nothing in common
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(testing::PrintToString(one.records));
        const ObjectsFromJSon list = Products(one.records);
        std::vector<std::string> mains;
        for (size_t i = 0; i < list.objects.size(); ++i) {
            const ObjectJson& object = *list.objects[i];
            if (object.low.mainVariant) mains.push_back(object._id);
            EXPECT_EQ(Ids(object.GetAssetVariants()), one.variants[i]) << object._id;
            EXPECT_EQ(object.GetNumberOfAssetVariants(), one.variants[i].size()) << object._id;
        }
        EXPECT_EQ(mains, one.mains);
    }
    // With two flagged records each one of the model is given the list of both mains, so a finds
    // itself in its own list.
    const ObjectsFromJSon twoMains = Products({"m:a*", "m:b*", "m:c"});
    EXPECT_THAT(Ids(twoMains.objects[0]->GetAssetVariants()), ElementsAre("a", "b"));
}

TEST(ObjectJsonTest, AnyRecordKeepsItsVariantsAlive) {
    std::shared_ptr<ObjectJson> kept;
    std::weak_ptr<ObjectJson> other;
    {
        const ObjectsFromJSon list = Products({"m:a", "m:b"});
        // Both records belong to one shared model list, so holding b keeps a alive after the
        // products are gone. Releasing b must then free a as well, which a cycle of owners would
        // prevent.
        kept = list.objects[1];
        other = list.objects[0];
    }
    EXPECT_THAT(Ids(kept->GetAssetVariants()), ElementsAre("a"));
    kept = nullptr;
    EXPECT_TRUE(other.expired());
}

TEST(ObjectJsonTest, TakesEachSideFromTheFirstSizeThatGivesIt) {
    ObjectJson object;
    // The sides stand in the order height, length, width. The box gives only a height, so length
    // and width come from here.
    object.info.dimensions = {1, 2, 3};
    object.info.newDimensions = {10, 20, 30};
    object.info.BBdimensions = {100, 0, 0};
    EXPECT_EQ(object.GetHeight(), 100);
    EXPECT_EQ(object.GetLength(), 2);
    EXPECT_EQ(object.GetNewWidth(), 3);
    object.filters.subType = {"puerta", "puerta escalable"};
    EXPECT_EQ(object.GetNewWidth(), 3) << "the word is written with a capital";
    object.filters.subType = {"puerta", "Puerta escalable de madera"};
    EXPECT_EQ(object.GetNewWidth(), 30);
    EXPECT_EQ(object.GetNewHeight(), 10) << "the user's own size, whatever box the model has";
    EXPECT_EQ(object.GetWidth(), 3);
}

TEST(CatalogueRecordsTest, SpeakTheUsersLanguage) {
    const headless::Application application;
    ObjectJson sofa;
    sofa.name = "Sofá";
    // Empty and absent differ: oak has an English name that is empty, but no Italian one at all.
    sofa.nameLanguage = {.en = "", .it = "Divano"};
    sofa.info.description = "Cómodo";
    sofa.info.descriptionLanguage.en = "";
    MaterialJson oak;
    oak.name = "Roble";
    oak.nameLanguage = {.en = "", .it = {}};
    ObjectVexa shelf;
    shelf.name = "Balda";
    shelf.nameLanguage.en = "KEY_WITHOUT_TEXT";

    LocationController texts([](auto) {});
    const auto speak = [&](SystemLanguage language) {
        texts.m_currentLocale = language;
        return std::vector<std::string>{sofa.GetNameLanguage(), sofa.GetDescriptionLanguage(),
                                        oak.GetMaterialNameLanguage(), shelf.GetNameLanguage()};
    };
    EXPECT_THAT(speak(SystemLanguage::Spanish), ElementsAre("Sofá", "Cómodo", "Roble", "Balda"));
    // An empty translation gives way to Spanish only in the name of a product; its description and
    // the name of a material stay empty. The shelf falls back because its key has no text.
    EXPECT_THAT(speak(SystemLanguage::English), ElementsAre("Sofá", "", "", "Balda"));
    EXPECT_THAT(speak(SystemLanguage::Italian), ElementsAre("Divano", "Cómodo", "Roble", "Balda"));

    texts.ProcessKnownLocations();
    ASSERT_EQ(texts.m_currentLocale, SystemLanguage::English) << "the interface has no Italian";
    // The Italian wish is looked at before the current language, so the sofa stays Italian. Oak
    // has no Italian name and goes on to the English one.
    EXPECT_EQ(sofa.GetNameLanguage(), "Divano");
    oak.nameLanguage.en = "Oak";
    EXPECT_EQ(oak.GetMaterialNameLanguage(), "Oak");
    shelf.nameLanguage.en = "CTG_49";
    EXPECT_EQ(shelf.GetNameLanguage(), texts.GetLocation("CTG_49"));
}

TEST(MaterialJsonTest, ItsLowBlockIsOnlyAbsentInFullJson) {
    const char* text = R"({"_id": "m1", "filters": {"subType": ["suelo"]}})";
    EXPECT_FALSE(engine::ReadJson<MaterialJson>(text)->low);
    // The flat reader fills in a block that the text lacks, so after it a present low doesn't tell
    // that the document had one.
    const auto flat = engine::ReadFlatJson<MaterialJson>(text);
    ASSERT_TRUE(flat->low);
    EXPECT_THAT(flat->low->colors, IsEmpty());
    EXPECT_THAT(flat->filters.subType, ElementsAre("suelo"));
}

}  // namespace
}  // namespace app
