/*
 * Runs the components on a test screen with real elements, and compares the result with the
 * built-in style, installed as the application's. The order inside the tests matters: the button
 * and label tests first show the designed look, so they need to start without an installed style
 * or a current table.
 */
#include "app/core/style/style_appliers.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/location_controller.h"
#include "engine/ui/build.h"
#include "engine/ui/test_screen.h"

namespace app {
namespace {

using namespace engine::build;
using engine::Color;

class StyleAppliersTest : public engine::InterfaceTest {
protected:
    // Expected colours are read from the style itself, so these tests survive a change of its
    // values.
    static Color ColorOf(ApplicationColor color) { return ApplicationStyle::BuiltIn()->GetColor(color); }
    static void InstallStyle() {
        ConfigurationInstaller::Instance().SetAppStyle(ApplicationStyle::BuiltIn());
    }

    engine::SceneObject& canvas = engine::Canvas::Make("Canvas");
};

TEST_F(StyleAppliersTest, AButtonTakesItsColoursWhenItIsShownWithAStyle) {
    const Piece button = EmptyButton(canvas, {});
    const Piece toggle = EmptyToggle(canvas, {});
    const Piece text = Text(canvas, "Guardar");
    auto& style = canvas.Add<ApplicationStyleButtonConfig>();
    // Both are set on purpose: the button must be coloured and the toggle left as designed.
    style.button = button;
    style.toggle = toggle;
    style.text = text;
    style.normalColor = ApplicationColor::ZelmoraColor;
    style.disabledColor = ApplicationColor::ErrorColor;
    style.textColor = ApplicationColor::WhiteColor;
    style.textFont = ApplicationFont::HeavyFont;
    const engine::StateColors designed = button.Get<engine::Button>().Colors();
    // The style is read only on enabling, so the component is switched off and on to make it look
    // again.
    const auto show = [&] {
        style.SetEnabled(false);
        style.SetEnabled(true);
    };

    show();
    EXPECT_EQ(button.Get<engine::Button>().Colors().normal, designed.normal);
    InstallStyle();
    show();
    EXPECT_EQ(button.Get<engine::Button>().Colors().normal, ColorOf(ApplicationColor::ZelmoraColor));
    EXPECT_EQ(button.Get<engine::Button>().Colors().disabled, ColorOf(ApplicationColor::ErrorColor));
    // Only the five colours are replaced; the fade comes through from the control's earlier
    // settings.
    EXPECT_EQ(button.Get<engine::Button>().Colors().fade, designed.fade);
    EXPECT_EQ(toggle.Get<engine::Toggle>().Colors().normal, designed.normal);
    EXPECT_EQ(text.Get<engine::Label>().GetColor(), ColorOf(ApplicationColor::WhiteColor));
    EXPECT_EQ(text.Get<engine::Label>().Style().weight, 800);
}

TEST_F(StyleAppliersTest, APictureFollowsPointerAndFocusUnlessSwitchedOff) {
    // Installed before the component is added, because enabling is when it fetches the style.
    InstallStyle();
    const Piece field = Field(canvas, "E-mail").Size(200, 50).Pin(engine::Align::Center);
    engine::Image& image = field.Get<engine::Image>();
    auto& style = field.Add<ApplicationStyleImageEventsConfig>();
    style.image = image;
    style.normalColor = ApplicationColor::WhiteColor;
    style.highlightedColor = ApplicationColor::LightColor;
    style.selectedColor = ApplicationColor::ActiveLightColor;
    style.disabledColor = ApplicationColor::MediumLightColor;
    // The first point must lie in the centred field of 200 by 50 and the second outside it, so
    // both depend on the size of the test screen.
    const engine::Vector2 inside{500, 300}, outside{10, 10};
    NextFrame();

    MoveTo(inside);
    EXPECT_EQ(image.GetColor(), ColorOf(ApplicationColor::LightColor));
    Click(inside);
    EXPECT_EQ(image.GetColor(), ColorOf(ApplicationColor::ActiveLightColor));
    // Leaving and entering again must not replace the selected colour while the field has the
    // focus.
    MoveTo(outside);
    MoveTo(inside);
    EXPECT_EQ(image.GetColor(), ColorOf(ApplicationColor::ActiveLightColor));
    Click(outside);
    EXPECT_EQ(image.GetColor(), ColorOf(ApplicationColor::WhiteColor));

    style.SetEnabled(false);
    // A click while disabled is ignored, so the disabled colour stays and no selection is
    // remembered.
    Click(inside);
    EXPECT_EQ(image.GetColor(), ColorOf(ApplicationColor::MediumLightColor));
    style.SetEnabled(true);
    EXPECT_EQ(image.GetColor(), ColorOf(ApplicationColor::WhiteColor));
}

TEST_F(StyleAppliersTest, LabelsShowTheirKeysTextOrKeepTheirOwn) {
    const Piece known = Text(canvas, "Guardar"), unknown = Text(canvas, "Cancelar");
    auto& texts = canvas.Add<LocationKeyGenericConfig>();
    texts.locationKeyTextMeshFont = {{"SAV_00", known}, {"POP_01", unknown}};
    const auto show = [&] {
        texts.SetEnabled(false);
        texts.SetEnabled(true);
    };
    // There is no controller yet, so even the known key leaves its label alone.
    show();
    EXPECT_EQ(known.Get<engine::Label>().Text(), "Guardar");

    LocationController table(nullptr);
    // The first \n ends the header row. The doubled backslash puts a backslash and an n into the
    // cell, which the label has to show as a line break.
    table.ProcessCurrentLocations("id,english\nSAV_00,Save\\nnow");
    show();
    EXPECT_EQ(known.Get<engine::Label>().Text(), "Save\nnow");
    EXPECT_EQ(unknown.Get<engine::Label>().Text(), "Cancelar");
}

}  // namespace
}  // namespace app
