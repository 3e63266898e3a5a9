/*
 * Fires the shutter event, then hands a picture of the view to the device's sharing, together with
 * a fixed text and the web address from the install settings.
 */
#include "app/ui/bars/screenshot.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/utils.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/bars/bar_events.h"
#include "app/world_manager.h"

namespace app {

void ShareScreenshot() {
    UIEvents::Trigger_CameraShutter();
    const WorldManager& world = *WorldManager::Instance();
    const std::string project = SaveAndLoadManager::Instance().GetProjectName();
    // A project named "Casa" gives "Casa.png"; an empty name gets a fixed one instead. The outcome
    // of the sharing is ignored.
    engine::Host::Current().device.Share(
        {.subject = "Screenshot",
         .text = "This is a screenshot",
         .address = ConfigurationInstaller::Instance().GetInstallSettings().WEB_SITE_URL,
         .file = engine::PickedFile{(project.empty() ? "Zelmora" : project) + ".png", Utils::TakeScreenShot(world.resolutionWidth,
                                                                            world.resolutionHeight, false)}},
        [](bool) {});
}

}  // namespace app
