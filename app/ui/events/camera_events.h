// The camera bar, the ways to look at the home, and the tools for measuring.
#pragma once

#include <vector>

#include "app/core/hub_event.h"
#include "app/ui/events/camera_button_action.h"
#include "app/ui/events/fov_type.h"
#include "app/ui/events/zoom_mode.h"
#include "engine/math/vector.h"

namespace app {

namespace UIEvents {

HUB_EVENT_NAMED(OnCameraPanelButtonClick, Trigger_OnCameraPanelButtonClick, (CameraButtonAction action));
HUB_EVENT_NAMED(OnCameraZoomButtonClick, Trigger_OnCameraZoomButtonClick,
                (ZoomMode zoomMode, bool isZooming));
HUB_EVENT(EnableDisableCameraToggleInTransition, (bool isInteractable));
HUB_EVENT(ShowHideCameraBar, (bool isVisible, const std::vector<CameraButtonAction>& exclusions));
HUB_EVENT(ShowHideZoomPanel, (bool isVisible));  // the buttons; fingers and wheel can zoom no longer
HUB_EVENT(SetBuildMode, (bool isOn, bool isImportPlane, bool viewBuildTutorial));  // building rooms
HUB_EVENT(SetShow360Mode, (bool isOn));  // the automatic presentation all around
HUB_EVENT(ShowWalkModeOptions, (bool isVisible));
HUB_EVENT(LeaveView, ());  // a walk, a presentation, a panorama, whichever there is
HUB_EVENT(WalkFoveButtonClick, (FovType fovType));
HUB_EVENT(VirtualJoystickMove, (engine::Vector2 dir));  // whenever it changes; zero on release
HUB_EVENT(SetShowImage360ViewerMode, (bool isVisible));
HUB_EVENT(ShowHidePlaneHiderToggle, (bool isVisible));  // the switch that hides the imported floor plan
HUB_EVENT(ShowRuler, (bool isActive));
HUB_EVENT(ShowRulerPlane, (bool isActive));  // the ruler that scales the floor plan

}  // namespace UIEvents

namespace SceneEvents {

// This button of the camera bar looks active.
HUB_EVENT(ActiveCorrectCameraToggle, (CameraButtonAction action));
HUB_EVENT(UpdatePivot, (engine::Vector3 newPivotValue));  // the orbit view turns about this point now

}  // namespace SceneEvents

}  // namespace app
