// Pictures of the home: what can be had, and below it how those of this project are getting on.
#pragma once

#include "app/render/render_config.h"
#include "app/ui/panels/panel.h"

namespace app {

class PanelRender final : public Panel {
public:
    static bool IsOffered();  // otherwise there are screenshots only

    void Populate(const Options& args) override;

private:
    void ShowRenderOptions(RenderImageType imageType, const std::shared_ptr<const RenderConfig>& config);

    engine::Ref<engine::SceneObject> overview;  // stays while the options of a picture are shown in its place
};

}  // namespace app
