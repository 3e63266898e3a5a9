// The look of an edition: colours, letters and logos. Delivered as JSON, with the names below.
#pragma once

#include "app/core/settings/remote_configuration.h"
#include "engine/graphics/sprite.h"
#include "engine/io/record.h"
#include "engine/math/color.h"

namespace app {

enum class ApplicationColor {
    BaseColor = 0,
    SecondaryColor = 1,
    MediumColor = 2,
    MediumAltColor = 3,
    MediumLightColor = 4,
    LightColor = 5,
    WhiteColor = 6,
    ActiveSceneColor = 7,
    ActivePanelColor = 8,
    ActiveAltColor = 9,
    ActiveLightColor = 10,
    ErrorColor = 11,
    CorporativeColor = 12,
    CorporativeAltColor = 13,
    CorporativeDisableColor = 14,
    StockColor = 15,
    NoStockColor = 16,
    NavbarColor = 17,
    NavbarButtonsColor = 18,
    ZelmoraColor = 19,
    DefaultWhiteColor = 20,
    DarkColor = 21,
};

enum class ApplicationFont { RegularFont = 0, MediumFont = 1, SemiBoldFont = 2, BoldFont = 3, HeavyFont = 4 };

// "#RRGGBB" or "#RRGGBBAA". Anything else is magenta, so that it shows.
struct StyleColor : engine::OptionalText {
    using OptionalText::OptionalText;
    operator engine::Color() const {
        return engine::Color::FromHex(*this).value_or(engine::Color::Magenta());
    }
};

// A PNG or JPEG file in Base64.
struct StylePicture : engine::OptionalText {
    using OptionalText::OptionalText;
    engine::Shared<engine::Sprite> ToSprite() const;  // nobody when there is no picture
};

// A font file in Base64, for texts of a weight of the typeface; 0: of every weight.
struct StyleLetters {
    engine::OptionalText file;
    int32_t weight = 0;

    ZELMORA_RECORD(StyleLetters, file, weight)
};

}  // namespace app

template <>
struct engine::ValueTypeOf<app::StyleColor> : PlainValueType<ValueKind::Text, app::StyleColor> {};
template <>
struct engine::ValueTypeOf<app::StylePicture> : PlainValueType<ValueKind::Text, app::StylePicture> {};

namespace app {

struct ApplicationStyle : IRemoteConfiguration {
    static constexpr float COLOR_DEFAULT_TRANSPARENCY = 0.75f;
    static constexpr float COLOR_LOW_TRANSPARENCY = 0.25f;

    StyleColor darkColor, baseColor, secondaryColor, mediumColor, mediumAltColor, mediumLightColor,
        lightColor, whiteColor, activeSceneColor, activePanelColor, activeAltColor, activeLightColor,
        errorColor, corporativeColor, corporativeAltColor, corporativeDisableColor, stockColor, noStockColor,
        navbarColor, navbarButtonsColor, zelmoraColor, defaultWhiteColor;
    // Weights of the typeface.
    int32_t lightFont = 300, regularFont = 400, mediumFont = 500, semiBoldFont = 600, boldFont = 700,
            heavyFont = 800;
    std::vector<StyleLetters> letters;  // a typeface of the edition's own
    StylePicture zelmoraLogo;           // of the top bar
    StylePicture brandLogo;             // of the retailer, beside it
    StylePicture budgetCartICon;        // of the button that opens the budget
    StylePicture zelmoraLogoMenus;      // of the sign-in and the project selector
    StylePicture budgetCartPDFLogo;
    engine::OptionalText budgetPDFFooterText;  // or its key among the texts
    bool orvBudgetPDFText = false;             // the budget lists this retailer's conditions
    engine::OptionalText braintreePaymentPageLogoPath;

    engine::Color GetColor(ApplicationColor applicationColor) const;
    int GetFont(ApplicationFont applicationFont) const;
    // The ready-made pieces of the interface that are built from now on have these colours and letters.
    void PaintInterface() const;

    // What content/style/ holds.
    static std::shared_ptr<ApplicationStyle> BuiltIn();

    ZELMORA_RECORD(ApplicationStyle, darkColor, baseColor, secondaryColor, mediumColor, mediumAltColor,
                   mediumLightColor, lightColor, whiteColor, activeSceneColor, activePanelColor,
                   activeAltColor, activeLightColor, errorColor, corporativeColor, corporativeAltColor,
                   corporativeDisableColor, stockColor, noStockColor, navbarColor, navbarButtonsColor,
                   zelmoraColor, defaultWhiteColor, lightFont, regularFont, mediumFont, semiBoldFont,
                   boldFont, heavyFont, letters, zelmoraLogo, brandLogo, budgetCartICon, zelmoraLogoMenus,
                   budgetCartPDFLogo, budgetPDFFooterText, orvBudgetPDFText, braintreePaymentPageLogoPath)
};

}  // namespace app
