/*
 * Builds the controls for a lamp's light and for turning a wall object once, both hidden, and
 * shows at most one of them at a time. ShowExtraPanel() makes the choice, for the first type as
 * well as for each later event, so shown and the visible panel agree. The controls must exist
 * before it is called.
 */
#include "app/browser/component_extra_options.h"

#include "app/browser/light/lamp_slider.h"
#include "app/browser/light/more_info_ilumination_toggle.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/scene_events.h"
#include "app/ui/events/panel_events.h"
#include "engine/time/tween.h"
#include "engine/ui/build.h"

namespace app {

using namespace engine::build;

// Half way round it looks as before.
static void TurnOnce(const engine::Icon& icon) {
    auto& place = *icon.Get<engine::RectTransform>();
    // BackOut runs past its goal and comes back: at 1.1 the icon stands at -198 degrees. At
    // exactly 1 the angle is put back to 0, which looks the same as -180 and lets the next turn
    // start from there.
    engine::Tween::Run(icon.Id(), 0.5f, [&place](float way) { place.SetRotation(way == 1 ? 0 : -180 * way); },
                       {.easing = engine::easing::BackOut, .realTime = true});
}

void ComponentExtraOptions::Build(const ExtraPanelType& first) {
    Piece lamp = Column(Owner(), "Light").FillWidth().Gap(10).Hidden();
    Text(lamp, Localized("INF_34", "Luz"), engine::type::SectionTitle);
    Piece temperatures = Row(lamp).FillWidth().Gap(6);
    for (const LightTemp one : {LightTemp::Warm, LightTemp::Neutral, LightTemp::Cold})
        MoreInfoIluminationToggle::Make(temperatures, one);
    LampSlider::Make(lamp);
    lightingPanel = lamp;

    Piece turn = TextButton(Owner(), Localized("INF_35", "Girar al otro lado"),
                            engine::Theme::Current().Secondary(), "arrows-clockwise")
                     .FillWidth()
                     .Hidden();
    turn.Get<engine::Button>().onClick.Add(this, [icon = engine::Ref(turn.Get<engine::Icon>())] {
        TurnOnce(*icon);
        SceneEvents::Trigger_RotateWallAsset();
    });
    rotationPanel = turn;

    UIEvents::OnShowExtraPanel.Add(this, &ComponentExtraOptions::ShowExtraPanel);
    ShowExtraPanel(first);
}

void ComponentExtraOptions::ShowExtraPanel(ExtraPanelType type) {
    shown = type;
    // With None the whole component goes, not just its two panels.
    Owner().SetActive(type != ExtraPanelType::None);
    lightingPanel->SetActive(type == ExtraPanelType::LampIlumination);
    rotationPanel->SetActive(type == ExtraPanelType::ConstructiveElementRotation);
}

}  // namespace app
