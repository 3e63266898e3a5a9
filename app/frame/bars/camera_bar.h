// The bar below the home: how to look at it.
#pragma once

#include <map>
#include <vector>

#include "app/core/settings/panel_container.h"
#include "app/core/settings/panel_type.h"
#include "app/ui/events/camera_button_action.h"
#include "engine/ui/build.h"

namespace app {

class CameraBarComponent final : public engine::Component {
public:
    static CameraBarComponent& Make(engine::SceneObject& bars);

    void OnCreated() override;
    void OnAfterFrame() override;
    void OnPanelShown(PanelContainer container, PanelType type);

private:
    void AddView(CameraButtonAction action, const std::string& name);
    void AddWalk();
    void AddTool(CameraButtonAction action, const char* icon, const std::string& name);
    void AddPictures();  // opens and closes their panel
    static engine::build::Piece Fit(engine::build::Piece button);
    void Keep(CameraButtonAction action, engine::build::Piece button);

    void MakeRoomForView() const;
    void OnCameraPanelButtonClick(CameraButtonAction action);
    void OnShowHideCameraBar(bool isVisible, const std::vector<CameraButtonAction>& exclusions);
    void MarkView(CameraButtonAction action);
    void ShowFloorPlanTool();

    std::map<CameraButtonAction, engine::Ref<engine::Button>> toggleList;
    engine::Ref<engine::SceneObject> line;  // between the views and the tools
    engine::Ref<engine::SceneObject> screenshot;
    engine::Ref<engine::Label> walkWord;  // beside its icon, where there is room
    engine::Ref<engine::Button> pictures;
    bool offersFloorPlan = false, isFromAbove = false;
};

}  // namespace app
