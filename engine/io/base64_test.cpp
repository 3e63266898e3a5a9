#include "engine/io/base64.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Base64Test, ThereAndBack) {
    const std::pair<Bytes, const char*> cases[] = {{{}, ""},
                                                   {{'f'}, "Zg=="},
                                                   {{'f', 'o'}, "Zm8="},
                                                   {{'f', 'o', 'o'}, "Zm9v"},
                                                   {{0, 255, 254, 251, 240}, "AP/++/A="}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes) << text;
    }
    EXPECT_EQ(FromBase64("Zg"), Bytes{'f'});
    for (const char* wrong : {"Z", "Zg===", "Z g=", "Zm9v\n", "Zm=v"})
        EXPECT_FALSE(FromBase64(wrong)) << wrong;
}

}  // namespace
}  // namespace engine
