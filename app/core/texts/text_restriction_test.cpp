#include "app/core/texts/text_restriction.h"

#include <gtest/gtest.h>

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
        {Method::Email,
         {"", "a@b.cd", "ana.rios+casa@mi-sitio.com.es", "-{x}@a.b", "a@b.museum", "li@163.com",
          "a@xn--b.xn--p1ai"},
         {"ana", "ana@", "@b.cd", "ana@local", ".ana@b.cd", "a..b@b.cd", "ana.@b.cd", "a@-b.cd", "a@b-.cd",
          "a@10.0.0.1", "a@b.cd.", "a@b@c.de", "a b@c.de", "añ@b.cd", "a@b.cd "}},
        {Method::Float, {"", "1 000.5"}, {"1,5"}},
        {Method::Empty, {""}, {"a"}},
    };
    for (const auto& [method, taken, refused] : cases) {
        for (const char* text : taken) EXPECT_TRUE(TextRestriction::CheckRestriction(text, method)) << text;
        for (const char* text : refused)
            EXPECT_FALSE(TextRestriction::CheckRestriction(text, method)) << text;
    }
}

}  // namespace
}  // namespace app
