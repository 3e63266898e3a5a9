/*
 * Ties a dial to one of the sun's two angles in both directions. A turn of the dial passes through
 * OnSliderValueChange to the sun and marks the project as changed; a turn of the sun from
 * elsewhere comes back through OnTurned and only moves the dial. Comparing the dial's value with
 * the sun's angle tells the two apart.
 */
#include "app/browser/light/radial_dir_light_slider.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/core/texts/localization_helper.h"
#include "app/home/current_project.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"

namespace app {

using namespace engine::build;

static DirectionalLightController& Sun() {
    return *Scenery::Instance().m_dirLightController;
}

static std::string InDegrees(float angle) {
    // Rounds halves away from zero, so 60.5 reads 61°.
    return fmt::format("{}°", std::lround(angle));
}

RadialDirLightSlider& RadialDirLightSlider::Make(engine::SceneObject& parent,
                                                 DirLightRotationType sunRotationType) {
    const auto& theme = engine::Theme::Current();
    // Horizontal names the axis the sun turns about, so it stands for the height; the same choice
    // recurs in SunAngle and OnSliderValueChange and must agree in all three.
    const bool isHeight = sunRotationType == DirLightRotationType::Horizontal;
    const std::string title = isHeight ? Localized("ENV_05", "Altura") : Localized("ENV_06", "Orientación");
    Piece card = Column(parent, title).FillWidth().Padding({8, 14}).Gap(8).Align(engine::Align::Center);
    auto& slider = card.Box(theme.white, theme.Card()).Add<RadialDirLightSlider>();
    slider.sunRotationType = sunRotationType;
    // The half circle begins a quarter turn before the top, which puts 90 straight up; the full
    // one begins at the top, which puts 90 on the right.
    Piece dial = engine::build::Dial(card, 120, isHeight ? -90 : 0, isHeight ? 180 : 360, title);
    Element(*dial.Rect().Owner().FindChild("Circle/Handle"), "Sun")
        .Size(9, 9)
        .Pin(engine::Align::Center)
        .Box(*engine::Color::FromHex("#E0A32E"), {4.5f});
    slider.sliderValueText = Text(dial, "", {20, 26, 800}).Pin(engine::Align::Center);
    slider.tittleText = Text(card, title, {13, 17, 700});
    return slider;
}

void RadialDirLightSlider::OnStart() {
    Dial().SetWording(&InDegrees);
    Dial().onChange.Add(this, &RadialDirLightSlider::OnSliderValueChange);
    Sun().OnTurned.Add(this, &RadialDirLightSlider::FollowSun);
    FollowSun();
    // Called directly because the label has to be filled even if following the sun left the dial's
    // value as it was.
    OnSliderValueChange(Dial().Value());
}

// Within the dial's range.
float RadialDirLightSlider::SunAngle() const {
    const bool isHeight = sunRotationType == DirLightRotationType::Horizontal;
    const float angle = isHeight ? Sun().semiRadialSliderValue : Sun().radialSliderValue;
    // A sun beyond the dial's ends is shown at the nearest end. As the clamped angle is also what
    // a new value is compared with, showing it there doesn't turn the sun.
    return std::clamp(angle, Dial().Min(), Dial().Max());
}

void RadialDirLightSlider::OnSliderValueChange(float newValue) {
    // Written before the early return, since the label must also change when the dial only
    // follows.
    sliderValueText->SetText(InDegrees(newValue));
    // Without this, opening a project would mark it as changed and could write a clamped angle
    // back to the sun.
    if (newValue == SunAngle()) return;
    if (sunRotationType == DirLightRotationType::Horizontal) {
        Sun().SetXAxisRotation(newValue);
    } else {
        Sun().SetYAxisRotation(newValue);
    }
    CurrentProject::Instance().projectHasChanges = true;
}

}  // namespace app
