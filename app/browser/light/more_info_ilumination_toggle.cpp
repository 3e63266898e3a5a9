/*
 * Offers the colour temperatures as toggles of one group, of which none needs to be on, since a
 * lamp can be out. The lamp is the reference: events from the panel set the toggles from it, and a
 * toggle speaks up only when its state differs from what the lamp does. This keeps showing a lamp
 * from changing it.
 */
#include "app/browser/light/more_info_ilumination_toggle.h"

#include <array>

#include "app/core/texts/localization_helper.h"
#include "app/home/objects/light_controller.h"
#include "app/view/light/lamp_light_controller.h"
#include "app/view/light/light_events.h"
#include "app/view/scenery.h"

namespace app {

static engine::Ref<LightController> Lamp() {
    return Scenery::Instance().lampLightController->CurrentLightController;
}

MoreInfoIluminationToggle& MoreInfoIluminationToggle::Make(engine::SceneObject& row, LightTemp buttonAction) {
    struct Choice {
        const char *textId, *name, *icon;
    };
    static constexpr std::array<Choice, 3> CHOICES = {{{"ENV_10", "Cálida", "thermometer-hot"},
                                                       {"ENV_11", "Neutra", "thermometer"},
                                                       {"ENV_12", "Fría", "thermometer-cold"}}};
    // The value of the enum is the index, so the table must keep the order of LightTemp; at()
    // throws for a value beyond it.
    const auto& [textId, name, icon] = CHOICES.at(static_cast<size_t>(buttonAction));
    auto& toggle = DefaultToogleButton::Make<MoreInfoIluminationToggle>(row, Localized(textId, name), icon);
    toggle.buttonAction = buttonAction;
    // Without this the group would keep one toggle on and a lamp couldn't be put out here.
    toggle.m_toggle()->Group()->allowsNone = true;
    return toggle;
}

void MoreInfoIluminationToggle::OnStart() {
    DefaultToogleButton::OnStart();
    UIEvents::OnConfigurePanelLampLightToggle.Add(this,
                                                  &MoreInfoIluminationToggle::ConfigurePanelLampLightToggle);
    // A lamp selected before this toggle existed is shown now, as its event won't come again.
    if (const auto lamp = Lamp()) ConfigurePanelLampLightToggle(lamp->CurrentTemp, lamp->LastStatus);
}

void MoreInfoIluminationToggle::ConfigurePanelLampLightToggle(LightTemp temp, bool isOn) {
    // A lamp that is out turns every temperature off, even the one it remembers.
    m_toggle()->SetOn(isOn && temp == buttonAction);
}

void MoreInfoIluminationToggle::ToggleOn() {
    DefaultToogleButton::ToggleOn();
    TellLamp();
}

void MoreInfoIluminationToggle::ToggleOff() {
    DefaultToogleButton::ToggleOff();
    TellLamp();
}

// Unless the toggle only follows the lamp.
void MoreInfoIluminationToggle::TellLamp() {
    const auto lamp = Lamp();
    // With a lamp shining cold, following it sets the cold toggle on, both sides are true and
    // nothing is sent. A tap then makes isOn false while the lamp still shines, so the event goes
    // out with false.
    const bool isOn = m_toggle()->IsOn(),
               shines = lamp && lamp->LastStatus && lamp->CurrentTemp == buttonAction;
    if (isOn != shines) SceneEvents::Trigger_SetLampTemp(buttonAction, isOn);
}

}  // namespace app
