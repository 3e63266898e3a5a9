/*
 * Checks that the built-in style is complete, that painting reaches the theme and the font
 * weights, and that an edition's font files are handed on. The theme outlives a test, so both
 * painting tests restore it before they end.
 */
#include "app/core/style/application_style.h"

#include <gtest/gtest.h>

#include "engine/io/record_json.h"
#include "engine/letters.h"
#include "engine/ui/font_weights.h"
#include "engine/ui/theme.h"

namespace app {
namespace {

using engine::Color;

TEST(ApplicationStyleTest, TheBuiltInStyleIsComplete) {
    const auto style = ApplicationStyle::BuiltIn();
    // Relies on the enum running from 0 without gaps and on DarkColor being last. A missing or
    // malformed colour would come out as magenta.
    for (int i = 0; i <= static_cast<int>(ApplicationColor::DarkColor); ++i) {
        EXPECT_NE(style->GetColor(static_cast<ApplicationColor>(i)), Color::Magenta()) << i;
    }
    EXPECT_EQ(style->GetColor(ApplicationColor::ActiveSceneColor), Color::FromHex("#1463E6"));
    EXPECT_EQ(style->GetColor(static_cast<ApplicationColor>(22)), Color::Magenta());
    EXPECT_EQ(style->GetFont(ApplicationFont::HeavyFont), 800);
    EXPECT_EQ(style->GetFont(static_cast<ApplicationFont>(7)), 400);

    const auto logo = style->zelmoraLogo.ToSprite();
    ASSERT_TRUE(logo);
    EXPECT_GT(logo->texture->Width(), logo->texture->Height());
    EXPECT_FALSE(style->brandLogo.ToSprite());
}

TEST(ApplicationStyleTest, AnEditionPaintsTheInterface) {
    engine::Theme& theme = engine::Theme::Current();
    // A freshly made theme holds the designed values, whatever an earlier test has painted.
    const engine::Theme original;
    theme = original;
    ApplicationStyle::BuiltIn()->PaintInterface();
    // Holds only while the built-in zelmoraColor equals the designed primary; otherwise a lighter
    // shade would be computed.
    EXPECT_EQ(theme.primaryHover, original.primaryHover);

    ApplicationStyle edition = *ApplicationStyle::BuiltIn();
    edition.zelmoraColor = "#803000";
    edition.mediumColor = "#102030";
    edition.boldFont = 650;
    edition.PaintInterface();
    EXPECT_EQ(engine::FontWeights::Of(700), 650);
    EXPECT_EQ(theme.primary, Color::FromHex("#803000"));
    EXPECT_NE(theme.primaryHover, original.primaryHover);
    EXPECT_EQ(theme.line, Color::FromHex("#102030")->WithAlpha(original.line.a));
    theme = original;
    engine::FontWeights::Replace(700, 700);
}

TEST(ApplicationStyleTest, AnEditionBringsItsOwnLetters) {
    const auto edition = engine::ReadFlatJson<std::shared_ptr<ApplicationStyle>>(
        R"({"letters": [{"file": "d09GMg==", "weight": 700}, {"file": "d09GMgAB"}]})");
    std::string added;
    // The recorder refers to the local string, so the usual function must be back in place before
    // this test returns.
    const auto usual = std::exchange(engine::Letters::add, [&](const std::string& file, int weight) {
        added += file + " " + std::to_string(weight) + " ";
    });
    engine::Theme& theme = engine::Theme::Current();
    // This edition names no colours, so painting turns the theme magenta until it is restored.
    const engine::Theme original = theme;
    (*edition)->PaintInterface();
    theme = original;
    engine::Letters::add = usual;
    // The second entry gives no weight and arrives with the default 0.
    EXPECT_EQ(added, "d09GMg== 700 d09GMgAB 0 ");
}

}  // namespace
}  // namespace app
