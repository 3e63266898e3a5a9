/*
 * Checks how records are written as JSON and read back, and what becomes of absent, null, surplus
 * and ill-formed input. ReadJson builds a new record and leaves what the text lacks as it was
 * made, ReadFlatJson fills such gaps, and FillFromJson changes a record that already exists.
 * Names, Product and the Section family are described here, while walls and homes come from the
 * test home. The last tests compare the record reader with the document parser, first on chosen
 * texts and then on randomly damaged ones.
 */
#include "engine/io/record_json.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <random>

#include "engine/io/json.h"
#include "engine/io/test_home.h"

namespace engine {
namespace {

using test::Finish;
using test::Home;
using test::Lamp;
using test::MakeHome;
using test::Wall;
using testing::ElementsAre;
using testing::HasSubstr;

struct Names {
    OptionalText en, it;
    ZELMORA_RECORD(Names, en, it)
};
struct Product {
    OptionalText _id, brand;
    Names names;
    std::shared_ptr<Names> details;
    std::optional<std::vector<OptionalText>> colours;
    std::vector<Names> variants;
    OrderedMap<float> prices;
    Json extra;
    std::shared_ptr<Product> successor;
    int32_t shared = 3;
    ZELMORA_RECORD(Product, _id, brand, names, details, colours, variants, prices, extra, successor, shared)
};

struct Section {
    virtual ~Section() = default;
    OptionalText sectionName;
    ZELMORA_DESCRIBE(Section, "Section");
};
struct Heights : Section {
    float wall = 0;
    ZELMORA_DERIVED_RECORD(Heights, Section, wall)
};
void Section::DescribeFields(Fields<Section>& fields) {
    ZELMORA_FIELDS(sectionName)
    fields.ReadAs([](const Json& section) -> const RecordClass* {
        // Only the value is taken and the error dropped, so a sectionName of the wrong kind, such
        // as [], simply matches no class.
        const OptionalText name = FromJson<OptionalText>(Member(section, "sectionName")).value;
        return name == "Heights" ? &RecordClass::Of<Heights>() : nullptr;
    });
}

TEST(RecordJsonTest, WritesOwnMembersThenThoseOfTheBasesThenProperties) {
    const auto home = MakeHome();
    Wall& wall = *home->walls[0];
    wall.start = nullptr;
    // The lamp shows the order through two bases: kelvin and hours of its own, then rotation from
    // Item, then id from Data. The reason given to Hide is missing, since that member is only in
    // the graph.
    EXPECT_EQ(
        WriteJson(wall),
        R"({"start":null,"end":{"position":{"x":3.0,"y":0.0,"z":4.0},"id":"b"},"materials":["oak",null,""],)"
        R"("items":[{"kelvin":2700,"hours":1099511627776,"rotation":{"x":0.0,"y":1.0,"z":0.0,"w":0.0},"id":null},)"
        R"(null,{"rotation":{"x":0.0,"y":0.0,"z":0.0,"w":1.0},"id":null}],"notes":["by the door"],"finish":0,)"
        R"("height":2.5,"hidden":false,"id":null,"Length":0.0})");
    // Skip drops null members such as start and notes, but the three null materials stay, because
    // items of a list are told apart by their place.
    EXPECT_EQ(
        WriteJson(Wall(), Nulls::Skip),
        R"({"materials":[null,null,null],"items":[],"finish":1,"height":2.5,"hidden":false,"Length":0.0})");
}

TEST(RecordJsonTest, LeavesOutWhatLeadsBack) {
    const auto product = std::make_shared<Product>();
    product->_id = "a";
    product->successor = std::make_shared<Product>();
    // Closes the circle: the inner successor points to the outer product, which is still being
    // written, so that member is left out instead of being followed forever.
    product->successor->successor = product;
    const std::string text = WriteJson(product, Nulls::Skip);
    EXPECT_THAT(text, HasSubstr(R"("successor":{"names":{},"variants":[],"prices":{},"shared":3},)"));
    // Two shared pointers that hold each other would never be freed, so the circle is opened
    // before the test ends.
    product->successor = nullptr;
}

TEST(RecordJsonTest, FullJsonKeepsAbsentApartFromEmpty) {
    const auto product = ReadJson<Product>(
        R"({"_id":"","names":{"en":"Sofa \u00e1"},"prices":{"b":1,"a":0.25},"extra":{"z":[1],"a":2},"shared":"4","new":1})");
    ASSERT_TRUE(product) << product.error;
    EXPECT_FALSE(product->_id.IsAbsent());
    EXPECT_TRUE(product->brand.IsAbsent());
    EXPECT_EQ(product->names.en, "Sofa á");
    EXPECT_TRUE(product->names.it.IsAbsent());
    EXPECT_FALSE(product->details);
    EXPECT_FALSE(product->colours);
    EXPECT_THAT(product->prices, ElementsAre(std::pair("b", 1.f), std::pair("a", 0.25f)));
    EXPECT_EQ(ToText(product->extra), R"({"z":[1],"a":2})");
    EXPECT_EQ(product->shared, 4);

    EXPECT_EQ(ReadJson<Section>(R"({"sectionName":null})")->sectionName.IsAbsent(), true);
    // A null in the text can be ignored or obeyed: Skip leaves the three materials a new wall
    // starts with, Keep puts an empty array in their place.
    EXPECT_EQ(ReadJson<Wall>(R"({"materials":null})", Nulls::Skip)->materials.size(), 3u);
    EXPECT_EQ(ReadJson<Wall>(R"({"materials":null})", Nulls::Keep)->materials.size(), 0u);
    EXPECT_EQ(ReadJson<std::shared_ptr<Wall>>("null").value, nullptr);
}

TEST(RecordJsonTest, TellsWhereAValueIsOfTheWrongKind) {
    // Errors inside a record begin with the path to the value, counting list items from 0, so the
    // second variant is variants[1]. 2147483648 is one more than an int32_t holds and is refused
    // rather than wrapped.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"variants":[{},{"en":[]}]})", "variants[1].en: expected a text"},
        {R"({"prices":{"cheap":"little"}})", "prices.cheap: expected a number"},
        {R"({"shared":2147483648})", "shared: expected a whole number"},
        {R"({"shared":0.5})", "shared: expected a whole number"},
        {R"({"details":"x"})", "details: expected an object"},
        {"[]", "expected an object"},
        {"null", "expected a value"},
        {"", "unexpected end of input"},
        {R"({"_id":"a)", "missing closing quote"},
        {"{\"_id\":\"\xff\"}", "ill-formed UTF-8"},
    };
    for (const auto& [text, error] : cases)
        EXPECT_THAT(ReadJson<Product>(text).error, HasSubstr(error)) << text;
}

TEST(RecordJsonTest, FlatJsonFillsWhatTheTextLacks) {
    const auto product = ReadFlatJson<Product>(R"({"_id":"a","names":{"en":"Sofa"}})");
    ASSERT_TRUE(product) << product.error;
    EXPECT_TRUE(product->brand.IsAbsent());
    EXPECT_TRUE(product->names.it.IsAbsent());
    // An object the text lacks altogether is made up, and its en is empty instead of absent,
    // unlike the texts missing from the product itself or from names, which the text does have.
    ASSERT_TRUE(product->details);
    EXPECT_FALSE(product->details->en.IsAbsent());
    ASSERT_TRUE(product->colours);
    EXPECT_TRUE(product->colours->empty());
    ASSERT_TRUE(product->successor);
    // The made-up successor gets none of its own; a type that contains itself would otherwise be
    // filled without end.
    EXPECT_FALSE(product->successor->successor);
}

TEST(RecordJsonTest, FlatJsonOverwritesAnExistingRecord) {
    Product product;
    product._id = "a";
    product.brand = "Oak & Co";
    product.colours = std::vector<OptionalText>{"red", "blue"};
    product.names.en = "Sofa";
    const auto details = product.details = std::make_shared<Names>();
    // Null leaves brand as it was, and the object given for shared leaves the 3, without an error.
    // The list is replaced, not extended, while names is merged member by member.
    EXPECT_EQ(
        FillFromJson(product,
                     R"({"_id":"b","brand":null,"colours":["white"],"shared":{},"names":{"it":"Divano"}})"),
        "");
    EXPECT_EQ(product._id, "b");
    EXPECT_EQ(product.brand, "Oak & Co");
    EXPECT_THAT(*product.colours, ElementsAre("white"));
    EXPECT_EQ(product.shared, 3);
    EXPECT_EQ(product.names.en + product.names.it, "SofaDivano");
    EXPECT_EQ(product.details, details);
    for (const char* wrong : {"", "[]", R"({"_id":"c",)"})
        EXPECT_NE(FillFromJson(product, wrong), "") << wrong;
    // The last text gives an _id of c before it breaks off, yet b remains: a text that fails must
    // not leave the record half changed.
    EXPECT_EQ(product._id, "b");
}

TEST(RecordJsonTest, ARecordChoosesItsClassByWhatTheObjectSays) {
    const auto sections = ReadJson<std::vector<std::shared_ptr<Section>>>(
        R"([{"sectionName":"Heights","wall":2.5},{"sectionName":"Unheard"},{"sectionName":[]}])");
    ASSERT_TRUE(sections) << sections.error;
    const auto heights = std::dynamic_pointer_cast<Heights>(sections.value[0]);
    ASSERT_TRUE(heights);
    EXPECT_EQ(heights->wall, 2.5f);
    EXPECT_FALSE(sections.value[1]);
    EXPECT_FALSE(sections.value[2]);
}

TEST(RecordJsonTest, FloatsAreShortAndExact) {
    const std::pair<float, const char*> cases[] = {{1, "1.0"},
                                                   {0.024f, "0.024"},
                                                   {1e-5f, "1E-05"},
                                                   {-0.1f, "-0.1"},
                                                   {3.4028235e38f, "3.4028235E+38"},
                                                   {16777216, "16777216.0"},
                                                   {NAN, "\"NaN\""}};
    for (const auto& [number, text] : cases) EXPECT_EQ(WriteJson(number), text);
    std::mt19937 random(1);
    std::vector<float> numbers = {7.038531e-26f, -7.038531e-26f, 1e-45f, 0};
    while (numbers.size() < 100000) {
        // Random bits reach tiny and huge numbers alike. NaN has to be left out because it differs
        // even from itself and would fail the comparison below; infinities go with it.
        const auto number = std::bit_cast<float>(static_cast<uint32_t>(random()));
        if (std::isfinite(number)) numbers.push_back(number);
    }
    EXPECT_EQ(ReadJson<std::vector<float>>(WriteJson(numbers)).value, numbers);
}

// Whether and as what a text is read doesn't depend on who reads it.
void ExpectReadLikeADocument(const std::string& text) {
    const Result<Json> document = ParseJson(text), read = ReadJson<Json>(text);
    ASSERT_EQ(read.error, document.error) << text;
    EXPECT_EQ(read.value, document.value) << text;
    if (document->is_number()) EXPECT_EQ(ReadJson<double>(text).value, document->get<double>()) << text;
    if (document->is_string())
        EXPECT_EQ(ReadJson<OptionalText>(text).value, document->get<std::string>()) << text;
}

TEST(RecordJsonTest, RecordsReadWhatDocumentsDo) {
    // No outcome is listed, since both readers only have to agree. Among the rows are the largest
    // unsigned 64-bit number and the one after it, 1e999, which is beyond a double, half of a
    // surrogate pair, and bytes that UTF-8 forbids: c0 80 is an overlong form, ed a0 80 a
    // surrogate, and f4 90 80 80 lies above U+10FFFF.
    for (const std::string text : {"1",
                                   "-1",
                                   "-",
                                   "01",
                                   "1.",
                                   ".5",
                                   "-0",
                                   "-0.0",
                                   "1e2",
                                   "1E+2",
                                   "1e",
                                   "1e999",
                                   "123456789012345678",
                                   "-9223372036854775808",
                                   "18446744073709551615",
                                   "18446744073709551616",
                                   "0.1",
                                   "0.30000000000000004",
                                   "5e-324",
                                   "12345678901234.5",
                                   "true",
                                   "tru",
                                   "nulls",
                                   "\"\\u00e1\"",
                                   "\"\\ud83d\\ude00\"",
                                   "\"\\ud83d\"",
                                   "\"\\x\"",
                                   "\"\\",
                                   "\"\t\"",
                                   "\"\x7f\"",
                                   "\"\xc3\xa1\"",
                                   "\"\xc0\x80\"",
                                   "\"\xe0\x9f\xbf\"",
                                   "\"\xed\xa0\x80\"",
                                   "\"\xf0\x9f\x98\x80\"",
                                   "\"\xf4\x90\x80\x80\"",
                                   "\"\xe2\x82\"",
                                   "\xef\xbb\xbf[]",
                                   "[1,]",
                                   "[1 2]",
                                   "[,1]",
                                   "{\"a\"}",
                                   "{\"a\":1,}",
                                   "{a:1}",
                                   " { \"a\" : [ 1 , { } ] } ",
                                   "{\"a\":1,\"a\":2}",
                                   "[]]",
                                   "//",
                                   ""})
        ExpectReadLikeADocument(text);
    // The length is given because the text holds a zero byte; without it the string would end
    // after [1] and be valid.
    ExpectReadLikeADocument(std::string("[1]\0]", 5));
    for (const size_t depth : {200, 201})
        ExpectReadLikeADocument(std::string(depth, '[') + std::string(depth, ']'));
    const auto product = ReadJson<Product>(R"({"\u005fid":1.50,"_id":"b","brand":true,"shared":"1e1"})");
    EXPECT_EQ(product->_id + product->brand, "1.5true");
    EXPECT_EQ(product->shared, 10);
}

TEST(RecordJsonTest, HostileTextsNeitherHangNorCrash) {
    // Must end in an error; a reader that called itself for each bracket without a limit would
    // exhaust the stack.
    const std::string deep(1000000, '[');
    EXPECT_THAT(ReadJson<Product>(deep).error, HasSubstr("too deeply"));
    std::string wide = "{";
    for (int i = 0; i < 200000; ++i) wide += fmt::format("\"{}\":0,", i);
    EXPECT_TRUE(ReadJson<Product>(wide + "\"shared\":1}"));

    const std::string sound = WriteJson(MakeHome());
    std::mt19937 random(1);
    for (int i = 0; i < 4000; ++i) {
        std::string damaged = sound;
        // One entry is a random byte, the rest are characters that upset the structure of JSON
        // more often than random bytes would.
        const char values[] = {char(random()), '"', '{', '}', '[', ']', ',', ':', '9', 'e', '\\', ' '};
        for (uint32_t changes = random() % 4 + 1; changes > 0; --changes) {
            damaged[random() % damaged.size()] = values[random() % std::size(values)];
        }
        if (i % 3 == 0) damaged.resize(random() % damaged.size());
        // The results are dropped because only coming back matters here; odd rounds read fully and
        // even rounds flatly.
        i % 2 ? ReadJson<Home>(damaged, Nulls::Keep) : ReadFlatJson<Home>(damaged);
        ExpectReadLikeADocument(damaged);
    }
}

}  // namespace
}  // namespace engine
