// Puts the bars around the home, once the edition's colours are known.
#pragma once

#include "engine/ui/rect_transform.h"

namespace app {

// On the canvas of the editor's bars.
class ToolsBarManager final : public engine::Component {
public:
    void OnStart() override;

private:
    void SetUpBars();  // anew when the language changes
    void FitScene();

    engine::Ref<engine::SceneObject> bars;
    engine::Ref<engine::RectTransform> scene;  // what bars and panels leave of the screen
    bool isPanelOpen = false, hasPanelBar = true;
};

}  // namespace app
