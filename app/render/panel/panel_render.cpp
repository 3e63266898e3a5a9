/*
 * Shows the overview, with the buttons above the queue, and puts the options of a picture in its
 * place when a kind is chosen. The overview is only hidden meanwhile, while the options are built
 * anew each time and destroyed on the way back. The way back is a level of the header's back
 * button, which both the user and a finished order can trigger.
 */
#include "app/render/panel/panel_render.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/render/panel/component_render_buttons.h"
#include "app/render/panel/component_render_options.h"
#include "app/render/queue/component_render_queue.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/component_header_back.h"

namespace app {

using namespace engine::build;

bool PanelRender::IsOffered() {
    // Starts from the defaults and lets the installer write over them, so this can be asked
    // without a panel.
    ZelmoraGlobalSettings switches;
    ConfigurationInstaller::Instance().InstallSettings(switches);
    return switches.renderOnCloud;
}

void PanelRender::Populate(const Options&) {
    Add<ComponentHeaderBack>(Localized("WLK_03", "Imágenes"));
    overview = Column(Owner(), "Overview").Fill();
    Piece content = ContentOf(*overview);
    AddTo<ComponentRenderButtons>(content, [this](auto... chosen) { ShowRenderOptions(chosen...); });
    AddTo<ComponentRenderQueue>(content);
}

void PanelRender::ShowRenderOptions(RenderImageType imageType,
                                    const std::shared_ptr<const RenderConfig>& config) {
    overview->SetActive(false);
    auto& options = Add<ComponentRenderOptions>(imageType, config);
    const std::string title = imageType == RenderImageType::image360
                                  ? Localized("REND_28", "Imagen 360°")
                                  : Localized("REND_27", "Imagen realista");
    // Holds the options by reference object, as it runs long after this method has returned. They
    // are hidden before they are destroyed, and then the overview takes their place again.
    const auto goBack = [this, place = engine::Ref(options.Owner())] {
        place->SetActive(false);
        engine::Scene::Destroy(place.Get());
        overview->SetActive(true);
    };
    UIEvents::Trigger_HeaderBackButtonAddLevel(goBack, title);
}

}  // namespace app
