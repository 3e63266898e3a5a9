/*
 * Swaps the editor's bars for an overlay and back. Show builds a fresh container through the
 * subclass's Build, gives the returned button the keyboard and the leave event, then tells the
 * bars the opposite of its own visibility. AddTop is a helper for such a Build and returns the
 * button that Show needs.
 */
#include "app/ui/pages/view_overlay.h"

#include "app/core/settings/view_settings.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/widgets/menu_logo.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

// An earlier container goes first in both cases, so showing twice doesn't stack two overlays.
void ViewOverlay::Show(bool isVisible) {
    if (container) {
        // Hidden before it is destroyed, so it is out of sight whenever the destruction takes
        // effect.
        container->SetActive(false);
        engine::Scene::Destroy(container.Get());
        container = {};
    }
    if (isVisible) {
        Piece place = Element(Owner(), "View").Stretch();
        place.Add<engine::SafeArea>();
        container = place;
        engine::Button& leave = Build(place);
        leave.Select();
        // The button listens on its own behalf, so the subscription ends with it when the
        // container is destroyed.
        UIEvents::OnLeaveView.Add(&leave, &engine::Button::Click);
    }
    UIEvents::Trigger_ShowHideTopPanel(!isVisible);
    UIEvents::Trigger_ShowHidePanelBar(!isVisible);
    UIEvents::Trigger_ShowHideCameraBar(!isVisible, {});
    UIEvents::Trigger_ShowHideZoomPanel(!isVisible);
}

float ViewOverlay::Margin() {
    return CurrentPlatform() == BuildPlatform::Mobile ? 12 : 20;
}

engine::Button& ViewOverlay::AddTop(Piece place, const std::string& title, const std::string& leave) {
    const Theme& theme = Theme::Current();
    const float margin = Margin();
    // The margin is added to the height because the padding takes it off again at the top: 12 + 44
    // = 56 on a phone, 20 + 44 = 64 elsewhere.
    Piece top = Row(place, "Top").Dock(Align::Top, 44 + margin).Padding({margin, margin, margin, 0});
    Piece name = Row(top, "Title").Height(44).Padding({16, 0}).Gap(16).Box(theme.white, Theme::Floating());
    name.Align(Align::Left);
    if (CurrentPlatform() != BuildPlatform::Mobile) {  // phones have no room for it
        AddMenuLogo(name);
        Element(name, "Line").Size(1, 24).Box(theme.line);
    }
    Text(name, title, engine::type::SectionTitle);
    Space(top);
    return TextButton(top, leave, theme.Secondary(), "x").Get<engine::Button>();
}

}  // namespace app
