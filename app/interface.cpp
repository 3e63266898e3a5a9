/*
 * Chooses the layout for the screen at hand and puts the layers of the interface over the scene.
 * MakeInterface() first stores the platform that PlatformHere() finds, then reserves the room this
 * layout needs, and then makes one canvas for each layer with its manager. Pages and popups are
 * registered with their managers by type, to be opened by that type later.
 */
#include "app/interface.h"

#include <algorithm>

#include "app/core/settings/configuration_settings.h"
#include "app/frame/panels/side_panel_manager.h"
#include "app/net/accounts/login_popup.h"
#include "app/net/accounts/registration_form.h"
#include "app/net/uploads/popup_modeler.h"
#include "app/net/uploads/turntable_successful_popup.h"
#include "app/profile/complete_view_user_profile.h"
#include "app/purchase/complete_payment_view.h"
#include "app/render/panel/render_reticule_controller.h"
#include "app/render/viewing/popup_image.h"
#include "app/selector/popup_project.h"
#include "app/ui/layers.h"
#include "app/ui/loading.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/popups/popup_manager.h"
#include "engine/host.h"

namespace app {

// A phone that is turned round stays a phone. A computer's window is as good as a screen, and small where the
// page is enlarged: then only the phone's bars leave room for the home.
static BuildPlatform PlatformHere() {
    engine::Host& host = engine::Host::Current();
    const engine::Vector2 screen = host.display.Shape().size;
    // The shorter side decides, so turning the device changes nothing: 390 by 844 and 844 by 390
    // are both Mobile.
    if (host.device.IsHandheld())
        return std::min(screen.x, screen.y) <= 600 ? BuildPlatform::Mobile : BuildPlatform::Tablet;
    // A window of 1200 by 450 is Mobile for its height alone. With enough height, a width of 760
    // is still Mobile, 761 to 1100 is Tablet, and anything wider Desktop.
    if (screen.x <= 760 || screen.y < 460) return BuildPlatform::Mobile;
    return screen.x <= 1100 ? BuildPlatform::Tablet : BuildPlatform::Desktop;
}

// What each layout needs for all of its buttons.
static constexpr ViewSettings<engine::Vector2> LEAST_ROOM{
    .Tablet = {800, 460}, .Mobile = {360, 256}, .Desktop = {800, 460}};

void MakeInterface() {
    auto& builtIn = CustomZelmoraSettings::Instance();
    ConfigurationSettings settings = builtIn.GetValue();
    settings.zelmoraSettings.buildPlatform = PlatformHere();
    // The settings were changed in a copy, which takes effect here. The next line chooses by the
    // current platform and so has to come after.
    builtIn.SetValue(std::move(settings));
    engine::Host::Current().display.KeepRoom(LEAST_ROOM.GetSettingByCurrentPlatform());

    engine::Canvas::Make("Frame", Layers::FRAME).Add<RenderReticuleController>();
    engine::Canvas::Make("Panels", Layers::PANELS).Add<SidePanelManager>();
    auto& views = engine::Canvas::Make("Views", Layers::VIEWS).Add<CompletePanelManager>();
    views.SetTemplate<CompleteViewUserProfile>(CompletePanelType::UserProfile);
    views.SetTemplate<CompletePaymentView>(CompletePanelType::Payment);
    auto& popups = engine::Canvas::Make("Popups", Layers::POPUPS).Add<PopupManager>();
    popups.SetTemplate<LoginPopup>(PopupType::LOGIN);
    popups.SetTemplate<RegistrationForm>(PopupType::REGISTER);
    popups.SetTemplate<PopupProject>(PopupType::PROJECT_SELECTOR);
    popups.SetTemplate<PopupImage>(PopupType::IMAGE);
    popups.SetTemplate<PopupModeler>(PopupType::MODELER);
    popups.SetTemplate<TurntableSuccessfulPopup>(PopupType::MODELER_SUCCESSFUL_ALERT);
    // A canvas of its own, apart from the pages and popups it may have to cover.
    engine::Canvas::Make("Loading", Layers::LOADING).Add<Loading>();
}

}  // namespace app
