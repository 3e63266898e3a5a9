// The hub over which the interface talks to itself and to the editor.
// A raise returns when all listeners have run, so a question such as GetCurrentPanel has its answer by then.
// Records are shared with the listeners; where a payload says "none", a null pointer.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/browser/asset_list_object_type.h"
#include "app/browser/extra_panel_type.h"
#include "app/browser/light_temp.h"
#include "app/catalogue/catalogue_fwd.h"
#include "app/catalogue/object_type.h"
#include "app/core/hub_event.h"
#include "app/core/options.h"
#include "app/projects/order_type.h"
#include "app/ui/button_panel_type.h"
#include "app/ui/component_type.h"
#include "app/ui/hamburger_item_action.h"
#include "app/ui/panel_container.h"
#include "app/ui/panel_type.h"
#include "app/ui/popup_type.h"
#include "app/ui/top_button_action.h"
#include "app/view/apply_all_type.h"
#include "app/view/camera_button_action.h"
#include "app/view/dir_light_rotation_type.h"
#include "app/view/fov_type.h"
#include "app/view/light_mode.h"
#include "app/view/light_settings.h"
#include "app/view/toggle_paint_option.h"
#include "app/view/zoom_mode.h"
#include "engine/math/vector.h"

namespace engine {
class Component;
class SceneObject;
class Texture;
template <class T>
class Shared;
}  // namespace engine

namespace app {

class Panel;
class RenderQueue_UIElement;
struct CatalogJump;
struct LightSettings;
struct PanelStatus;
struct RenderButtonJson;
struct RenderState;

class UIEvents {
public:
    using Text = const std::string&;
    using Texts = const std::vector<std::string>&;
    using Arguments = const Options&;
    using FileBytes = const std::vector<uint8_t>&;
    using Picture = const engine::Shared<engine::Texture>&;

    // --- Popups and the loading overlay ---
    // Whoever opens a popup joins the answers just before and leaves them all at the first one: answers don't
    // say which popup they belong to.
    HUB_EVENT(PopupOpen, (PopupType type, Text title, Text message, Arguments extraOptions));
    // Close the topmost popup; also tells its opener that it has closed.
    HUB_EVENT(PopupKill, (PopupType type));
    HUB_EVENT(PopupKillAll, ());
    HUB_EVENT(ShowHidePopup, (bool isVisible));  // the whole layer, its popups stay open
    // The loading overlay steps aside for the connection alert, and comes back after it.
    HUB_EVENT_NAMED(OnConnectionPopupOpened, Trigger_ConnectionPopupOpen, ());
    HUB_EVENT_NAMED(OnConnectionPopupClosed, Trigger_ConnectionPopupClose, ());
    HUB_EVENT(PopupOK, ());                                               // answer: confirmed
    HUB_EVENT(PopupCancel, ());                                           // answer: cancelled or closed
    HUB_EVENT(PopupResponse, (Text response, Arguments anotherOptions));  // answer: one text, or two
    HUB_EVENT(PopupDobleResponse, (Text response1, Text response2, Arguments anotherOptions));
    HUB_EVENT(ShowLoading, (int tasks, float opacity, bool lockMe));  // the overlay, for a number of tasks
    HUB_EVENT(HideLoading, ());

    // --- Panels ---
    // A panel replaces all that its container shows; an internal one lies on top until it is left again.
    HUB_EVENT(OpenPanel, (PanelContainer containerType, PanelType type, Arguments args));
    HUB_EVENT(OpenInternalPanel, (PanelContainer containerType, PanelType type, Arguments args));
    HUB_EVENT(OpenPreviousPanel, (PanelContainer containerType, Arguments args));
    HUB_EVENT(OpenPreviousInternalPanel, (PanelContainer containerType, Arguments args));  // one level back
    HUB_EVENT(OpenPreviousInternalPanelLevel, (PanelContainer containerType, int level, Arguments args));
    HUB_EVENT(KillPanel, (PanelType type, bool keepStatus));  // close the open panel if it is of that kind
    HUB_EVENT(KillAnyOpenPanel, ());
    HUB_EVENT(KillSideAnyOpenPanel, ());  // leaves the cart and the menu open
    HUB_EVENT(AnimOpenPanel, (PanelContainer containerType));
    HUB_EVENT(AnimClosePanel, (PanelContainer containerType));
    HUB_EVENT(GetCurrentPanel, ());  // question to the side container, answered by:
    HUB_EVENT(CurrentPanelResponse, (const std::shared_ptr<Panel>& currentPanel));
    // What to restore; none forgets it.
    HUB_EVENT(SetPanelStatus, (const std::shared_ptr<PanelStatus>& status));
    HUB_EVENT(RemoveStatus, ());
    HUB_EVENT(ResetUI, ());  // every container as it was at the start
    HUB_EVENT(ShowComponent, (ComponentType type));
    HUB_EVENT(HideComponent, (ComponentType type));
    HUB_EVENT(ShowExtraPanel, (ExtraPanelType type));
    HUB_EVENT(ShowHideSidePanel, (bool isVisible));
    HUB_EVENT(ShowHideSideTopPanel, (bool isVisible));
    HUB_EVENT(ChangeHeaderTitle, (Text title));
    HUB_EVENT(HeaderBackButtonAddLevel, (const std::function<void()>& backButtonAction, Text title));
    HUB_EVENT(HeaderBackButtonReturnBeforeLevel, ());  // runs the latest back action and restores the title

    // --- Top bar, side panel bar, menu and cart badge ---
    HUB_EVENT_NAMED(OnTopPanelButton, Trigger_OnTopPanelButtonClick, (TopButtonAction action));
    HUB_EVENT(HamburgerButtonClick, (HamburgerItemAction action));
    HUB_EVENT_NAMED(OnPanelBarToggleClick, Trigger_OnPanelBarToggleClick,
                    (ButtonPanelType buttonPanelType, bool isOn));
    HUB_EVENT(SetOffBarToggle, ());  // no button of the side bar looks active
    HUB_EVENT(SetCorrectSideButton, (ButtonPanelType buttonPanelType));  // this one does
    HUB_EVENT(SetPanelBarButtonInteractable, (bool isInteractable));
    HUB_EVENT(ShowHidePanelBar, (bool isVisible));
    HUB_EVENT(ShowHideTopButtonPanel, (bool isVisible));  // the buttons of the top bar
    HUB_EVENT(ShowHideTopPanel, (bool isVisible));        // the whole top bar
    HUB_EVENT(UpdateBuyCartIconNumber, ());               // count the objects for sale again
    HUB_EVENT(UpdateBuyCartIconToNumber, (int num));
    HUB_EVENT(TakeScreenshot, ());  // and share it
    HUB_EVENT(CameraShutter, ());   // the flash of a screenshot
    HUB_EVENT_NAMED(OnShareButtonClicked, Trigger_ShareButtonCLicked, ());
    // A confirm popup is gone, and so are its answers.
    HUB_EVENT(UnsubscribeSaveAndNew_Open_DemoProjectButton, ());

    // --- Camera bar, view modes and measuring tools ---
    HUB_EVENT_NAMED(OnCameraPanelButtonClick, Trigger_OnCameraPanelButtonClick, (CameraButtonAction action));
    HUB_EVENT_NAMED(OnCameraZoomButtonClick, Trigger_OnCameraZoomButtonClick,
                    (ZoomMode zoomMode, bool isZooming));
    HUB_EVENT(EnableDisableCameraToggleInTransition, (bool isInteractable));
    HUB_EVENT(ShowHideCameraBar, (bool isVisible, const std::vector<CameraButtonAction>& exclusions));
    HUB_EVENT(ShowHideZoomPanel, (bool isVisible));
    HUB_EVENT(ShowHideUndoRedoPanel, (bool isVisible));
    HUB_EVENT(ShowHideRecenterButton, (bool isVisible));
    HUB_EVENT(SetBuildMode, (bool isOn, bool isImportPlane, bool viewBuildTutorial));  // building rooms
    HUB_EVENT(SetShow360Mode, (bool isOn));  // the automatic presentation all around
    HUB_EVENT(ShowWalkModeOptions, (bool isVisible));
    HUB_EVENT(WalkFoveButtonClick, (FovType fovType));
    HUB_EVENT(VirtualJoystickMove, (engine::Vector2 dir));  // every frame while held, and zero on release
    HUB_EVENT(SetShowImage360ViewerMode, (bool isVisible));
    HUB_EVENT(ShowHidePlaneHiderToggle, (bool isVisible));  // the switch that hides the imported floor plan
    HUB_EVENT(ShowRuler, (bool isActive));
    HUB_EVENT(ShowRulerPlane, (bool isActive));  // the ruler that scales the floor plan

    // --- Browsing the catalogue ---
    HUB_EVENT(SearchAssets, (Text searchText));
    HUB_EVENT(ShowAssetList, (Texts filter, ObjectType dataType));  // the entries of these sub-types
    HUB_EVENT(SetBrowserLevel, (int level));
    HUB_EVENT(AddToBreadCrumb, (Text locationKey, Text label));  // the key's text, else the label
    HUB_EVENT(RemoveFromBreadCrumb, (int crumbIndex));
    HUB_EVENT(BreadCrumbLink, (int linkId));  // a crumb was pressed: the trail ends there
    HUB_EVENT(UpdateBackButton, (int level));
    HUB_EVENT(InternalPanelLevel, (int linkId));
    HUB_EVENT_NAMED(OnCategoriesBackButtonHasChangedState, Trigger_ChangeCategoriesBackButtonState,
                    (bool state));
    HUB_EVENT_NAMED(OnCategoriesButtonHasChangedState, Trigger_ChangeCategoriesButtonState, (bool state));
    HUB_EVENT_NAMED(onApplyCatalogBrandFilters, Trigger_ApplyCatalogBrandFilters, ());
    HUB_EVENT(GenerateCatalogJump, (Text query, bool lockRoot, PanelType type, ObjectType objectType));
    HUB_EVENT(SetCatalogJump, (const std::shared_ptr<CatalogJump>& catalog));  // to remember; none forgets it
    HUB_EVENT(GetCatalog, ());  // question to the side container, answered by:
    HUB_EVENT(CatalogResponse, (const std::shared_ptr<CatalogJump>& catalog));
    HUB_EVENT(CatalogReady, (ObjectType objectType));  // a jump is prepared: open the catalogue

    // --- Catalogue items, inspector and vibration ---
    HUB_EVENT(ClearPreviousObjectSelection, (Object_Type objType));
    HUB_EVENT(SetPreviousObjectSelection, (engine::Ref<engine::Component> obj));  // the tile now highlighted
    HUB_EVENT(CancelDropObject, ());  // an item won't be placed after all
    HUB_EVENT(HightlightItem, (engine::Ref<engine::SceneObject> item));
    HUB_EVENT(Vibrate, (int64_t miliseconds));
    HUB_EVENT(VibratePop, ());
    HUB_EVENT(VibratePeek, ());
    HUB_EVENT(ChangeButtonInspectorStatus, (bool status));
    HUB_EVENT_NAMED(OnShapeConfigured, Trigger_OnShapeConfigure, (const std::shared_ptr<ObjectVexa>& data));

    // --- Materials, mouldings, paint and lights ---
    HUB_EVENT(ApplyAllMaterial, (ApplyAllType type, bool status));
    HUB_EVENT(CleanButtonConfiguration, ());  // show the clean button if there is something to clean
    HUB_EVENT(UpdateCleanButton, (bool enable));
    HUB_EVENT(UpdatedWallMolding, ());
    HUB_EVENT(UpdatePaintOptions, (TogglePaintOption togglePaintOption, float value));
    // The lamp strip shows what the selected lamp does.
    HUB_EVENT(ConfigurePanelLampLightToggle, (LightTemp temp, bool isOn));
    HUB_EVENT(ConfigurePanelLampLightSlider, (float value));
    HUB_EVENT(LightToggleEvent, (LightMode previous, LightMode current));
    HUB_EVENT(LightPressetToggleClick, (DirLightRotationType rotationType, LightMode lightMode));
    HUB_EVENT(UpdateSlider, (int index, float value));
    HUB_EVENT(HdrToggleClick, (LightMode mode, const std::optional<LightSettings>& lightSettings));

    // --- Renders and image viewers ---
    // A render was started.
    HUB_EVENT(ApplyRender, (const std::shared_ptr<RenderState>& renderState,
                            const std::shared_ptr<RenderButtonJson>& renderButton));
    HUB_EVENT(AddRendersToQueue, ());  // read the queue again
    HUB_EVENT(RemoveRenderFromQueue, (engine::Ref<RenderQueue_UIElement> renderQueueUIElement));
    HUB_EVENT(SetImage360ViewerTexture360, (Picture texture, Text textureName));
    HUB_EVENT(SetNativeImage360Viewer, (FileBytes textureBytes, Text textureName, bool isRaw));
    HUB_EVENT(SetImage360ViewerProjectId, (Text projectId));
    HUB_EVENT(SetImageViewerProjectId, (Text projectId));
    static inline HubEvent<void(Picture texture, Text textureName, bool rescale)> OnPopupImageSetImage;
    static void Trigger_PopupImageSetImage(Picture texture, Text textureName) {
        OnPopupImageSetImage.Raise(texture, textureName, true);
    }
    HUB_EVENT_NAMED(OnShowPopupNativeImage, Trigger_PopupNativeImage,
                    (FileBytes textureBytes, Text textureName, bool isRaw));

    // --- Projects ---
    HUB_EVENT(SceneSaved, ());
    HUB_EVENT(SceneErrorSaved, ());
    HUB_EVENT(ShowOpenCodeError, (Text error));  // below the field for a project's code
    HUB_EVENT(RestartPopupProjectFilterPanel, ());
    // Projects, or renders, are no longer sorted by this kind.
    HUB_EVENT(DisableOrderByIcon, (OrderType orderType));
    HUB_EVENT_NAMED(OnDisableOrder, Trigger_DisableOrderByIconRender, (OrderType orderType));
};

}  // namespace app
