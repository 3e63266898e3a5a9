// Puts the bars around the home, once the edition's colours are known.
#pragma once

#include "app/frame/bars/camera_bar.h"
#include "app/frame/bars/panel_bar.h"
#include "app/frame/bars/top_bar.h"

namespace app {

// On the canvas of the editor's bars.
class ToolsBarManager final : public engine::Component {
public:
    void OnStart() override;
    void OnFrame() override;

private:
    engine::Routine Appear();
    void SetUpBars();
    void RenewBars();  // when the language changes
    void FitScene();

    engine::Ref<engine::SceneObject> bars;
    engine::Ref<engine::RectTransform> scene;  // what bars and panels leave of the screen
    engine::Ref<TopBarComponent> topBar;
    engine::Ref<PanelBarComponent> panelBar;
    engine::Ref<CameraBarComponent> cameraBar;
    PanelType sidePanel = PanelType::NONE, topPanel = PanelType::NONE;  // that are open
    engine::Vector2 fittedTo;                                           // the window's size
    bool hasPanelBar = true;
    bool isOutdated = false;  // what nobody sees at present is renewed when it comes back
};

}  // namespace app
