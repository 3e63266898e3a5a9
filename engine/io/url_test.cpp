/*
 * Checks that plain symbols pass through unchanged and that separators, spaces and non-ASCII bytes
 * come out percent-encoded.
 */
#include "engine/io/url.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Url, ForeignTextStaysOnePartOfAnAddress) {
    EXPECT_EQ(UrlEncoded("Ab-9_.~"), "Ab-9_.~");
    EXPECT_EQ(UrlEncoded("a/../b?c=d&e#f %"), "a%2F..%2Fb%3Fc%3Dd%26e%23f%20%25");
    EXPECT_EQ(UrlEncoded("ñ+@"), "%C3%B1%2B%40");
}

}  // namespace
}  // namespace engine
