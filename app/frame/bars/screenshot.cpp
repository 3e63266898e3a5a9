/*
 * Raises the shutter event, takes a picture at the resolution WorldManager holds and hands it to
 * the device's share call. The file is a PNG named after the project, or given a fixed name when
 * the project has none.
 */
#include "app/frame/bars/screenshot.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/home/current_project.h"
#include "app/home/world_manager.h"
#include "app/ui/events/bar_events.h"
#include "engine/voice.h"

namespace app {

void ShareScreenshot() {
    UIEvents::Trigger_CameraShutter();
    const WorldManager& world = *WorldManager::Instance();
    const std::string project = CurrentProject::Instance().GetProjectName();
    engine::Host::Current().device.Share(
        {.subject = "Screenshot",
         .text = "This is a screenshot",
         .address = ConfigurationInstaller::Instance().GetInstallSettings().WEB_SITE_URL,
         .file =
             engine::PickedFile{(project.empty() ? "Zelmora" : project) + ".png",
                                Utils::TakeScreenShot(world.resolutionWidth, world.resolutionHeight, false)}},
        [](bool isDone) {
            // Spoken when the device reports success; on false nothing is said.
            if (isDone) engine::Voice::say(Localized("POP_18", "Imagen guardada"));
        });
}

}  // namespace app
