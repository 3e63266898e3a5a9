// Stands around the home in place of the bars, while somebody walks through it.
#pragma once

#include <map>

#include "app/core/settings/panel_container.h"
#include "app/core/settings/panel_type.h"
#include "app/ui/events/fov_type.h"
#include "app/ui/pages/view_overlay.h"

namespace app {

class WalkModeUI final : public ViewOverlay {
public:
    void OnCreated() override;
    void OnAfterFrame() override;

private:
    engine::Button& Build(engine::build::Piece place) override;
    void AddEyes();  // their lens and height
    void ShowHeight(float height);

    // --- Pictures and light, in panels beside the walk ---
    void AddPanelButtons();
    void PlacePanelButtons();
    void OpenOrClose(PanelType type);
    void OnPanelShown(PanelContainer container, PanelType type);

    engine::Ref<engine::SceneObject> controls;  // beside an open panel
    engine::Ref<engine::SceneObject> panelRow;
    float fittedWidth = 0;  // of the controls
    engine::Ref<engine::Label> height;
    std::map<PanelType, engine::Ref<engine::Button>> panelButtons;
    PanelType shownPanel = PanelType::NONE;
    FovType lens = FovType::FOV_1x;  // for the next walk too
};

}  // namespace app
