// What pictures one can have of the home: a capture of the screen at once, and those that the service offers.
#pragma once

#include <functional>

#include "app/render/render_config.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

class ComponentRenderButtons final : public PanelComponent {
public:
    ComponentRenderButtons() : PanelComponent(ComponentType::RENDER) {}

    // Shows the options of a kind of picture.
    using ShowRenderOptions =
        std::function<void(RenderImageType imageType, const std::shared_ptr<const RenderConfig>& config)>;
    void Build(const ShowRenderOptions& showOptions);

    void OnEnabled() override { FrameUsualPicture(); }

private:
    engine::Button& AddButton(const char* icon, const std::string& name);
    void AddRender(RenderImageType imageType);
    void MakeRender(RenderImageType imageType) const;
    void FrameUsualPicture() const;

    engine::Ref<engine::SceneObject> buttons;
    ShowRenderOptions showOptions;
    std::shared_ptr<const RenderConfig> renderConfig;
};

}  // namespace app
