/*
 * Turns the values of a style into what the interface works with: colours and weights looked up by
 * enum value, sprites decoded from text, and a painted theme. The lookups only read the style.
 * PaintInterface writes to state shared by the whole process, namely the current theme, the font
 * weights and the loaded letters, so the style painted last wins there.
 */
#include "app/core/style/application_style.h"

#include "app/core/settings/built_in.h"
#include "embedded/STYLE.h"
#include "engine/io/base64.h"
#include "engine/letters.h"
#include "engine/ui/font_weights.h"
#include "engine/ui/theme.h"

namespace app {

using engine::Color;

engine::Shared<engine::Sprite> StylePicture::ToSprite() const {
    // Undecodable text, an empty file and bytes that are no picture all end in null, so a caller
    // has a single case to test.
    const auto file = engine::FromBase64(*this);
    if (!file || file->empty()) return nullptr;
    const auto texture = engine::Texture::FromPicture(*file);
    return texture ? engine::Shared<engine::Sprite>::Make(texture) : nullptr;
}

// Without a default case, a compiler that checks enum switches can report a colour that was
// forgotten here. A number outside the enum, such as 22, reaches the magenta below.
Color ApplicationStyle::GetColor(ApplicationColor applicationColor) const {
    switch (applicationColor) {
        case ApplicationColor::BaseColor:
            return baseColor;
        case ApplicationColor::SecondaryColor:
            return secondaryColor;
        case ApplicationColor::MediumColor:
            return mediumColor;
        case ApplicationColor::MediumAltColor:
            return mediumAltColor;
        case ApplicationColor::MediumLightColor:
            return mediumLightColor;
        case ApplicationColor::LightColor:
            return lightColor;
        case ApplicationColor::WhiteColor:
            return whiteColor;
        case ApplicationColor::ActiveSceneColor:
            return activeSceneColor;
        case ApplicationColor::ActivePanelColor:
            return activePanelColor;
        case ApplicationColor::ActiveAltColor:
            return activeAltColor;
        case ApplicationColor::ActiveLightColor:
            return activeLightColor;
        case ApplicationColor::ErrorColor:
            return errorColor;
        case ApplicationColor::CorporativeColor:
            return corporativeColor;
        case ApplicationColor::CorporativeAltColor:
            return corporativeAltColor;
        case ApplicationColor::CorporativeDisableColor:
            return corporativeDisableColor;
        case ApplicationColor::StockColor:
            return stockColor;
        case ApplicationColor::NoStockColor:
            return noStockColor;
        case ApplicationColor::NavbarColor:
            return navbarColor;
        case ApplicationColor::NavbarButtonsColor:
            return navbarButtonsColor;
        case ApplicationColor::ZelmoraColor:
            return zelmoraColor;
        case ApplicationColor::DefaultWhiteColor:
            return defaultWhiteColor;
        case ApplicationColor::DarkColor:
            return darkColor;
    }
    return Color::Magenta();
}

int ApplicationStyle::GetFont(ApplicationFont applicationFont) const {
    switch (applicationFont) {
        case ApplicationFont::MediumFont:
            return mediumFont;
        case ApplicationFont::SemiBoldFont:
            return semiBoldFont;
        case ApplicationFont::BoldFont:
            return boldFont;
        case ApplicationFont::HeavyFont:
            return heavyFont;
        // Shares the return below with numbers outside the enum, so 7 also gives the regular
        // weight.
        case ApplicationFont::RegularFont:
            break;
    }
    return regularFont;
}

void ApplicationStyle::PaintInterface() const {
    engine::Theme& theme = engine::Theme::Current();
    // An unchanged main colour keeps the hover colour designed for it. A new one is moved 12% of
    // the way to white: a channel of 0.5 becomes 0.56.
    const auto hovered = [](Color old, Color oldHovered, Color now) {
        return now == old ? oldHovered : Color::Lerp(now, Color::White(), 0.12f);
    };
    // Both hover colours have to be worked out before primary and scene are overwritten;
    // afterwards old and new would be equal and the old hover colour would stay.
    theme.primaryHover = hovered(theme.primary, theme.primaryHover, zelmoraColor);
    theme.sceneHover = hovered(theme.scene, theme.sceneHover, activeSceneColor);
    theme.primary = zelmoraColor;
    theme.scene = activeSceneColor;
    theme.ink = baseColor;
    theme.secondary = secondaryColor;
    theme.medium = mediumColor;
    theme.mediumAlt = mediumAltColor;
    theme.mediumLight = mediumLightColor;
    theme.light = lightColor;
    theme.white = whiteColor;
    theme.dark = darkColor;
    theme.active = activePanelColor;
    theme.activeLight = activeLightColor;
    theme.error = errorColor;
    // These three take their colour from medium and dark as assigned above, but keep the theme's
    // own alpha, so painting again does not change their transparency.
    theme.line = theme.medium.WithAlpha(theme.line.a);
    theme.fieldLine = theme.medium.WithAlpha(theme.fieldLine.a);
    theme.scrim = theme.dark.WithAlpha(theme.scrim.a);

    const int wanted[] = {lightFont, regularFont, mediumFont, semiBoldFont, boldFont, heavyFont};
    // The position in the array decides which designed weight is replaced, from 300 in steps of
    // 100, so the order must stay light to heavy. A boldFont of 650 is fifth and replaces 700.
    for (int designed = 300; const int weight : wanted) {
        engine::FontWeights::Replace(designed, weight);
        designed += 100;
    }
    for (const StyleLetters& one : letters) engine::Letters::add(one.file, one.weight);
}

std::shared_ptr<ApplicationStyle> ApplicationStyle::BuiltIn() {
    return ReadBuiltIn<std::shared_ptr<ApplicationStyle>>(embedded::STYLE);
}

}  // namespace app
