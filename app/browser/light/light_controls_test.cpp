// What people do with the controls of sun, lamps and lens, and what these show when something else changes.
#include <gtest/gtest.h>

#include "app/browser/light/dir_light_toggle.h"
#include "app/browser/light/lamp_slider.h"
#include "app/browser/light/more_info_ilumination_toggle.h"
#include "app/browser/light/radial_dir_light_slider.h"
#include "app/home/current_project.h"
#include "app/home/objects/light_controller.h"
#include "app/home/records/scene_entity_data.h"
#include "app/view/cameras/fov_buttons.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/lamp_light_controller.h"
#include "app/view/light/light_events.h"
#include "app/view/light/skybox_controller.h"
#include "app/view/scenery.h"
#include "app/view/test_view.h"
#include "engine/graphics/light.h"

namespace app {

using namespace engine::build;

// Each test starts with an empty panel for the controls and talks to the scenery's own sun
// controller, so what is checked is the path from a tapped control to the scene and back.
class LightControls : public testing::Test, public TestView {
protected:
    engine::SceneObject& panel =
        Column(engine::Canvas::Make("Panel")).Width(384).Gap(20).Pin(engine::Align::TopLeft);
    DirectionalLightController& sun = *Scenery::Instance().m_dirLightController;

    void MakePresets() {
        Piece row = Row(panel).FillWidth();
        for (const LightMode mode :
             {LightMode::dawn, LightMode::sunny, LightMode::cloudy, LightMode::sunset, LightMode::night})
            DirLightToggle::Make(row, mode);
        // The toggles take their first state from the sun when they start, so frames must pass
        // before a test looks at them.
        application.Frames();
    }
    // Gives the sun a record with mode, angles and sky, and lets frames pass so that the controls
    // can follow. No control is touched, which separates following from choosing.
    void OpenProject(LightMode mode, float elevation, float azimuth, const std::string& sky) {
        auto record = std::make_shared<DirectionalLightData>();
        record->lightMode = static_cast<int32_t>(mode);
        record->sliderRotation = {elevation, azimuth};
        record->hdrToggleId = sky;
        sun.ConfigureDirectionalLight(record);
        application.Frames();
    }
    // The only one of the panel's toggles that is on.
    std::string Chosen() const {
        // Names are joined without a separator: none on gives an empty string, and two on give a
        // text that equals no single name, so a comparison with one name also proves that the
        // others are off.
        std::string names;
        for (const auto* toggle : panel.GetAllBelow<engine::Toggle>()) {
            if (toggle->IsOn()) names += toggle->Name();
        }
        return names;
    }
};

// --- Sun ---

TEST_F(LightControls, PresetsChangeTheLightAndFollowIt) {
    MakePresets();
    EXPECT_EQ(Chosen(), "Soleado");
    user.Tap("Noche");
    EXPECT_EQ(sun.GetLightMode(), LightMode::night);
    EXPECT_EQ(Chosen(), "Noche");

    // Cleared because the tap above was a change by the user; from here on only the opening could
    // set it.
    CurrentProject::Instance().projectHasChanges = false;
    OpenProject(LightMode::cloudy, 60, 100, "0HDR");
    EXPECT_EQ(Chosen(), "Nublado");
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
    // The angle is the 60 from the record. A toggle that acted as if tapped while it followed
    // would have replaced it.
    EXPECT_EQ(sun.semiRadialSliderValue, 60) << "following must not put the preset's own angle back";
    user.Tap("Noche");
    EXPECT_EQ(sun.GetLightMode(), LightMode::night);
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges) << "it is stored with the project";
}

TEST_F(LightControls, DialsTurnTheSunAndFollowIt) {
    auto& height = RadialDirLightSlider::Make(panel, DirLightRotationType::Horizontal);
    auto& direction = RadialDirLightSlider::Make(panel, DirLightRotationType::Vertical);
    application.Frames();
    // The values the sun has before anything turns it: the dials read them at their start.
    EXPECT_TRUE(user.Sees("130°") && user.Sees("15°"));

    // Straight up is the middle of the half circle, to the right a quarter of the full one.
    const auto turn = [this](const RadialDirLightSlider& slider, engine::Vector2 way) {
        // The dial bears the same name as the title, so the title's text finds its middle. The
        // drag begins 40 above that and ends in the direction to be tested.
        const engine::Vector2 middle = user.PlaceOf(slider.tittleText->Text());
        user.Drag(middle + engine::Vector2{0, 40}, middle + way);
    };
    // The height dial spans 180 degrees from left to right, so straight up is 90; the direction
    // dial spans 360 from the top, so right is 90 as well.
    turn(height, {0, 50});
    turn(direction, {50, 0});
    EXPECT_NEAR(sun.semiRadialSliderValue, 90, 0.5f);
    EXPECT_NEAR(sun.radialSliderValue, 90, 0.5f);
    // The sky is turned by the opposite angle, which keeps it in step with the sun.
    EXPECT_EQ(Scenery::Instance().m_skyboxController->GetSkyboxRotation(), -sun.radialSliderValue);
    EXPECT_EQ(height.sliderValueText->Text(), "90°");

    OpenProject(LightMode::dawn, 60.5f, 100.4f, "0HDR");
    // Only the wording is rounded, 60.5 to 61 and 100.4 to 100. The sun must keep 60.5, or opening
    // a project would alter it.
    EXPECT_EQ(height.sliderValueText->Text(), "61°");
    EXPECT_EQ(direction.sliderValueText->Text(), "100°");
    EXPECT_EQ(sun.semiRadialSliderValue, 60.5f);
}

// --- Lamps ---

TEST_F(LightControls, LampOptionsChangeOnlyTheSelectedLamp) {
    Piece row = Row(panel).FillWidth();
    for (const LightTemp temp : {LightTemp::Warm, LightTemp::Neutral, LightTemp::Cold})
        MoreInfoIluminationToggle::Make(row, temp);
    LampSlider::Make(panel);
    // Two lamps, so that the second can show that changes to the first don't reach it.
    std::vector<LightController*> lamps;
    for (int i = 0; i < 2; ++i) {
        auto& lamp = engine::Scene::Create("Lamp");
        lamp.Add<engine::Light>(engine::LightKind::Point);
        lamps.push_back(&lamp.Add<LightController>());
    }
    application.Frames();
    EXPECT_EQ(Chosen(), "") << "no lamp is selected yet";

    SceneEvents::Trigger_SetLampLight(*lamps[0]);
    EXPECT_EQ(Chosen(), "Neutra");
    user.Tap("Fría");
    user.Tap("Intensidad");  // in the middle
    EXPECT_EQ(lamps[0]->CurrentTemp, LightTemp::Cold);
    EXPECT_TRUE(lamps[0]->LastStatus);
    // The middle between the slider's ends 0.1 and 3 is 1.55; the tolerance leaves room for where
    // the tap lands.
    EXPECT_NEAR(lamps[0]->CurrentIntensity, 1.55f, 0.02f);
    // Tapping the toggle that is on leaves none on, and that puts the lamp out.
    user.Tap("Fría");
    EXPECT_FALSE(lamps[0]->LastStatus);

    // Showing a lamp leaves it as it is, whatever was shown before.
    lamps[1]->SetLightIntensity(0.87f);
    // The slider goes from about 1.55 to 0.9 here. Had that move counted as a change by the user,
    // the lamp would now have 0.9 instead of 0.87.
    SceneEvents::Trigger_SetLampLight(*lamps[1]);
    EXPECT_EQ(Chosen(), "Neutra");
    EXPECT_TRUE(user.Sees("0.9"));
    EXPECT_EQ(lamps[1]->CurrentIntensity, 0.87f);
    SceneEvents::Trigger_SetLampLight(*lamps[0]);
    // The first lamp is out, so no toggle is on, though it still remembers that it was cold.
    EXPECT_EQ(Chosen(), "");
    EXPECT_EQ(lamps[0]->CurrentTemp, LightTemp::Cold);
    EXPECT_FALSE(lamps[0]->LastStatus);
    EXPECT_EQ(lamps[1]->CurrentTemp, LightTemp::Neutral);
    EXPECT_TRUE(lamps[1]->LastStatus);
}

// --- Lens ---

TEST_F(LightControls, LensesWidenAndNarrowTheView) {
    FovButtons& lenses = FovButtons::Make(panel);
    application.Frames();
    EXPECT_EQ(camera.FocalLength(), 22);
    user.Tap("2x");
    EXPECT_EQ(camera.FocalLength(), 40);
    user.Tap("0,5x");
    EXPECT_EQ(camera.FocalLength(), 14);
    for (const auto* button : panel.GetAllBelow<engine::Button>())
        EXPECT_EQ(button->IsChosen(), button->Name() == "0,5x");

    // The buttons put their chosen lens back when they are shown again: 14 returns in place of the
    // 20 that was set meanwhile.
    lenses.Owner().SetActive(false);
    manager.SetFocalLength(20);  // as another way of looking does
    lenses.Owner().SetActive(true);
    EXPECT_EQ(camera.FocalLength(), 14);
}

}  // namespace app
