/*
 * Offers a screenshot at once and adds the service's kinds of picture when its configuration
 * arrives, so those buttons come later or not at all. A tap on one of them either hands the kind
 * and the configuration to the callback from Build or orders straight away with the defaults. A
 * frame in the default size shows beforehand what the usual picture takes in.
 */
#include "app/render/panel/component_render_buttons.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/render/panel/render_reticule_controller.h"
#include "app/render/render_manager.h"
#include "app/render/scene_data_builder.h"
#include "app/ui/events/bar_events.h"

namespace app {

using namespace engine::build;

void ComponentRenderButtons::Build(const ShowRenderOptions& show) {
    showOptions = show;
    buttons = Row(Owner(), "Buttons").FillWidth().Gap(8);
    AddButton("camera", Localized("REND_78", "Captura")).onClick.Add(this, [] {
        UIEvents::Trigger_TakeScreenshot();
    });
    RenderController::Instance().GetRenderConfig().Then(
        [self = engine::Ref(*this)](const std::shared_ptr<const RenderConfig>& config) {
            // The answer can come when the panel is already gone, or be null; with null, the
            // screenshot stays the only button.
            if (!self || !config) return;
            self->renderConfig = config;
            for (const auto type : {RenderImageType::imageView, RenderImageType::image360}) {
                if (config->Offers(type)) self->AddRender(type);
            }
            // OnEnabled may have come before the configuration and shown no frame, so this makes
            // up for it.
            self->FrameUsualPicture();
        });
}

void ComponentRenderButtons::FrameUsualPicture() const {
    if (!renderConfig || !renderConfig->Offers(RenderImageType::imageView)) return;
    const RenderConfigResolution& sizes = renderConfig->resolution;
    RenderReticuleController::Show(RenderImageType::imageView, sizes.options[sizes.GetDefaultOptionIndex()]);
}

engine::Button& ComponentRenderButtons::AddButton(const char* icon, const std::string& name) {
    Piece button = EmptyButton(*buttons, engine::Theme::Current().Option(), name).FillWidth().Height(96);
    button.InColumn().Padding({4, 12}).Gap(6).Align(engine::Align::Center).Called(name);
    Symbol(button, icon, 28);
    Text(button, name, engine::type::Strong).FillWidth().Align(engine::Align::Center);
    return button.Get<engine::Button>();
}

void ComponentRenderButtons::AddRender(RenderImageType imageType) {
    auto& button = imageType == RenderImageType::image360
                       ? AddButton("sphere", Localized("REND_28", "Imagen 360°"))
                       : AddButton("image", Localized("REND_27", "Imagen realista"));
    // Buttons of this kind are added after renderConfig is set, so MakeRender can use it without
    // asking whether it is there.
    button.onClick.Add(this, [this, imageType] { MakeRender(imageType); });
}

void ComponentRenderButtons::MakeRender(RenderImageType imageType) const {
    // With the switch on, people choose size and quality first. Otherwise the defaults go straight
    // into the order, such as 1280x720 at level 150 where the configuration names those.
    if (ConfigurationInstaller::Instance().Switches().renderOnCloudOptions)
        return showOptions(imageType, renderConfig);
    const auto& qualities = renderConfig->GetRenderQuality(imageType);
    const auto& sizes = renderConfig->GetRenderResolution(imageType);
    RenderManager::MakeRenderProcess({.imageType = imageType,
                                      .resolution = sizes.options[sizes.GetDefaultOptionIndex()],
                                      .samplingLevel = qualities.options[qualities.GetDefaultOptionIndex()]});
}

}  // namespace app
