#include "app/core/texts/text_restriction.h"

#include <gtest/gtest.h>

#include <random>
#include <regex>

#include "app/core/texts/regex_helper.h"

namespace app {
namespace {

using Method = TextRestrictionMethod;

TEST(TextRestrictionTest, FieldsTakeWhatTheyAreFor) {
    const struct {
        Method method;
        std::vector<const char*> taken, refused;
    } cases[] = {
        {Method::None, {"", "¿?"}, {}},
        {Method::Alphabet, {"José", "ÿÀ"}, {"", "Ana María", "a1", "ł", "\xC3"}},
        {Method::AlphabetSpace, {"Ana María"}, {"", "a,b"}},
        {Method::Digits, {"", "600"}, {"600 1", "٣", "-1"}},
        {Method::DigitsSpace, {"", "600 100"}, {"6.0"}},
        {Method::Alphanumeric, {"Calle7"}, {"", "Calle 7"}},
        {Method::AlphanumericSpace, {"Calle 7"}, {"", "Calle 7, 2"}},
        {Method::AlphanumericText, {"Calle 7, 2"}, {"", "Calle 7.2", "a\n"}},
        {Method::Email, {"", "a.b%c@d-e.f.info", "a@b.coc@d.es"}, {"a@b.museum", "a@b", "@b.es", "a b@c.es"}},
        {Method::Float, {"", "1 000.5"}, {"1,5"}},
        {Method::Empty, {""}, {"a"}},
    };
    for (const auto& [method, taken, refused] : cases) {
        for (const char* text : taken) EXPECT_TRUE(TextRestriction::CheckRestriction(text, method)) << text;
        for (const char* text : refused)
            EXPECT_FALSE(TextRestriction::CheckRestriction(text, method)) << text;
    }
}

TEST(TextRestrictionTest, EmailsAreThoseOfThePatternInLinearTime) {
    const std::regex pattern("([a-zA-Z0-9._%-]+@[a-zA-Z0-9.-]+\\.[a-zA-Z]{2,4})*");
    const char* pieces[] = {"a", "a@b", "a@", "@", ".", ".es", ".info", "1", "-", "%", " "};
    std::mt19937 random(7);
    int matches = 0;
    for (int i = 0; i < 4000; ++i) {
        std::string text;
        for (auto n = random() % 9; n > 0; --n) text += pieces[random() % std::size(pieces)];
        const bool expected = std::regex_match(text, pattern);
        EXPECT_EQ(RegexHelper::CheckEmailFormat(text), expected) << text;
        matches += expected && !text.empty();
    }
    EXPECT_GT(matches, 50);

    std::string long_;
    for (int i = 0; i < 100000; ++i) long_ += "a@a.aa";
    EXPECT_TRUE(RegexHelper::CheckEmailFormat(long_));
    EXPECT_FALSE(RegexHelper::CheckEmailFormat(long_ + "!"));
}

}  // namespace
}  // namespace app
