/*
 * Checks how numbers and dates are written and read by culture and pattern, which file names are
 * accepted, and how HTTP requests are built and refused. The cases stand in tables, with an empty
 * optional where a number or a name has to be refused.
 */
#include <gtest/gtest.h>

#include "engine/io/culture.h"
#include "engine/io/files.h"
#include "engine/io/http.h"

namespace engine {

static const Culture SPANISH;

TEST(CultureTest, WritesNumbersByPattern) {
    struct Case {
        double number;
        const char *pattern, *text;
    };
    // A 0 in a pattern forces a digit and a # shows one only if needed, so -0.5 by #.00 has
    // nothing before its comma. Rounding comes before grouping: 999.995 becomes 1000.00 and only
    // then 1.000,00. A result rounded to zero loses its minus sign, the percent sign is copied
    // without multiplying, and 1e21 is more than a 64-bit integer holds.
    for (const Case& c : std::vector<Case>{
             {1234.5, "#.00", "1234,50"},
             {1234567.5, "#,##0.##", "1.234.567,5"},
             {999.995, "#,##0.00", "1.000,00"},
             {2.675, "0.00", "2,68"},  // as it is seen, though the stored number is a little less
             {-0.5, "#.00", "-,50"},
             {-0.001, "0.00", "0,00"},
             {0.4, "#", ""},
             {0.5, "# %", "1 %"},
             {7, "00", "07"},
             {123, "00", "123"},
             {0.05, "0.0", "0,1"},
             {0.04, "0.0", "0,0"},
             {0.0004, "0.0", "0,0"},
             {9.99, "0.0", "10,0"},
             {1e21, "#,##0", "1.000.000.000.000.000.000.000"},
             {3.14159, "0.00 m", "3,14 m"},
         }) {
        EXPECT_EQ(WriteNumber(c.number, c.pattern, SPANISH), c.text) << c.number << " by " << c.pattern;
    }
    EXPECT_EQ(WriteNumber(1234.5, "#,##0.00", INVARIANT), "1,234.50");
    EXPECT_EQ(WriteNumber(0.1f, SPANISH), "0,1");
}

TEST(CultureTest, ReadsNumbersOrRefusesThem) {
    // The comma is the decimal sign and dots may only part groups of three, which is why 1.5 is
    // refused, and 1234.567 too, having four digits before its dot. Spaces around a number are
    // ignored, and 1e999 gives nothing rather than infinity.
    for (const auto& [text, number] : std::vector<std::pair<const char*, std::optional<double>>>{
             {"12,5", 12.5},
             {" -1.234.567,25 ", -1234567.25},
             {"+,5", 0.5},
             {"5,", 5},
             {"1,5e3", 1500},
             {"", {}},
             {" ", {}},
             {"-", {}},
             {",", {}},
             {"1.5", {}},  // neither fifteen nor one and a half
             {"1234.567", {}},
             {"1,2,3", {}},
             {"12 m", {}},
             {"nan", {}},
             {"0x10", {}},
             {"1e999", {}},
             {"1e", {}},
         }) {
        EXPECT_EQ(ReadNumber(text, SPANISH), number) << text;
    }
}

TEST(CultureTest, WritesAndReadsDates) {
    for (const auto& [pattern, text] : std::vector<std::pair<const char*, const char*>>{
             {"yyyy/MM/dd HH:mm:ss", "2024/02/29 13:05:09"},
             {"yyyy/MM/dd hh:mm:ss tt", "2024/02/29 01:05:09 PM"},
             {"dd.MM.yyyy, HH:mm:ss", "29.02.2024, 13:05:09"},
         }) {
        const auto date = ReadDate(text, pattern);
        ASSERT_TRUE(date) << text;
        EXPECT_EQ(date->tm_hour, 13);
        EXPECT_EQ(WriteDate(*date, pattern), text);
    }
    std::tm midnight{};
    EXPECT_EQ(WriteDate(midnight, "hh:mm tt"), "12:00 AM");

    // Digits, separators and length have to fit the pattern exactly. hh stops at 12 while HH stops
    // at 23, and 2023 had no 29 February.
    for (const auto& [pattern, text] : std::vector<std::pair<const char*, const char*>>{
             {"yyyy/MM/dd", "2023/02/29"},
             {"yyyy/MM/dd", "2023/13/01"},
             {"yyyy/MM/dd", "2023/1/1"},
             {"yyyy/MM/dd", "2023-01-01"},
             {"yyyy/MM/dd", "2023/01/01 "},
             {"yyyy/MM/dd", ""},
             {"HH:mm", "24:00"},
             {"hh:mm", "13:00"},
         }) {
        EXPECT_FALSE(ReadDate(text, pattern)) << text;
    }
}

TEST(FilesTest, NamesCannotLeaveTheirFolder) {
    // Empty parts and single dots vanish, but a part of two dots is refused even where the path
    // would not climb out, as in projects/.. here. The zero byte needs the explicit length 11, or
    // the string would end after flat.
    for (const auto& [name, plain] : std::vector<std::pair<std::string, std::optional<std::string>>>{
             {"flat.scene", "flat.scene"},
             {"projects//./flat.scene/", "projects/flat.scene"},
             {"..flat", "..flat"},
             {"Salón Lavapiés.scene", "Salón Lavapiés.scene"},
             {"", {}},
             {".", {}},
             {"..", {}},
             {"../flat", {}},
             {"projects/../../flat", {}},
             {"projects/..", {}},
             {"/etc/passwd", {}},
             {"..\\flat", {}},
             {"C:flat", {}},
             {std::string("flat\0.scene", 11), {}},
             {"flat\n", {}},
         }) {
        EXPECT_EQ(Files::PlainName(name), plain) << name;
    }
}

TEST(HttpTest, BodiesAreWhatServersExpect) {
    // Spaces become %20, not a plus sign, and ó becomes two escapes because it is two bytes in
    // UTF-8. An empty value keeps its equals sign.
    const HttpRequest form =
        Http::Form("PATCH", "http://a", {{"name", "Salón & más"}, {"a b", "1+1=2"}, {"c", ""}});
    EXPECT_EQ(form.verb, "PATCH");
    EXPECT_EQ(std::string(form.body.begin(), form.body.end()),
              "name=Sal%C3%B3n%20%26%20m%C3%A1s&a%20b=1%2B1%3D2&c=");
    EXPECT_EQ(form.headers[0].second, "application/x-www-form-urlencoded");
    EXPECT_EQ(Http::Json("POST", "http://a", "[]").headers[0].second, "application/json");
    EXPECT_TRUE(Http::Raw("PUT", "http://a", {1, 2}).headers.empty());
}

TEST(HttpTest, FindsRequestsThatMustNotBeSent) {
    const auto fault = [](std::string url, std::string verb, std::string name, std::string value) {
        HttpRequest request = Http::Get(std::move(url));
        request.verb = std::move(verb);
        request.headers = {{std::move(name), std::move(value)}};
        return !Http::Fault(request).empty();
    };
    EXPECT_FALSE(fault("HTTPS://zelmora.local:8080/a?b=c#d", "PATCH", "token", "abc def"));
    EXPECT_FALSE(fault("/api/assets", "GET", "token", ""));
    for (const char* url : {"", "a", "//a", "ftp://a", "file:///etc/passwd", "javascript:alert(1)",
                            "https://", "https:///a", "https://a/b c", "https://a/\r\nx: y", "https://:80"}) {
        EXPECT_TRUE(fault(url, "GET", "token", "")) << url;
    }
    // A line break inside a verb or header value would begin a new line of the request.
    EXPECT_TRUE(fault("https://a", "GET /\r\n", "token", ""));
    EXPECT_TRUE(fault("https://a", "GET", "to ken", ""));
    EXPECT_TRUE(fault("https://a", "GET", "token:", ""));
    EXPECT_TRUE(fault("https://a", "GET", "token", "a\r\nhost: b"));
}

TEST(HttpTest, PlainHttpStaysOnThisComputer) {
    for (const char* url :
         {"http://localhost", "http://localhost:8080/a", "HTTP://127.0.0.1?b", "http://[::1]:80"}) {
        EXPECT_EQ(Http::Fault(Http::Get(url)), "") << url;
    }
    for (const char* url : {"http://a", "HTTP://a/localhost", "http://localhost.a", "http://localhost@a",
                            "http://localhost:80@a", "http://127.0.0.12"}) {
        EXPECT_NE(Http::Fault(Http::Get(url)), "") << url;
    }
}

}  // namespace engine
