// Puts the bars around the home, once the edition's colours are known.
#pragma once

#include "app/frame/bars/panel_bar.h"

namespace app {

// On the canvas of the editor's bars.
class ToolsBarManager final : public engine::Component {
public:
    void OnStart() override;
    void OnFrame() override;

private:
    engine::Routine Appear();
    void SetUpBars();  // anew when the language changes
    void FitScene();

    engine::Ref<engine::SceneObject> bars;
    engine::Ref<engine::RectTransform> scene;  // what bars and panels leave of the screen
    engine::Ref<PanelBarComponent> panelBar;
    bool isPanelOpen = false, hasPanelBar = true, isUpright = false;
};

}  // namespace app
