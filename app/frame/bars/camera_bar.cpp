/*
 * Builds the bar of views and tools below the home and carries out what its buttons ask for.
 * OnCreated fills toggleList through Keep, which makes each tap raise OnCameraPanelButtonClick;
 * the component listens to that event itself, so raising it elsewhere has the same effect as a
 * tap. A tap on a view changes the camera's mode but not the marks, which follow
 * OnActiveCorrectCameraToggle through MarkView. Whether the plan tool, the screenshot and the
 * pictures are shown depends on several conditions at once, so it is worked out again whenever one
 * of them may have changed.
 */
#include "app/frame/bars/camera_bar.h"

#include <algorithm>

#include "app/core/broker_event_manager.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/frame/walk/fps_drag_and_drop.h"
#include "app/render/panel/panel_render.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/show_360_camera_controller.h"
#include "app/view/floor_plan_canvas.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;
using Action = CameraButtonAction;

// Also the width of the buttons that are only an icon, which is why OnAfterFrame subtracts it for
// the plan tool.
static constexpr float BUTTON_HEIGHT = 46;
// Serves twice: as the widest the bar gets on a phone, and elsewhere as the room from which the
// word for the walk is shown.
static constexpr float WIDTH_WITH_WORD = 428;

CameraBarComponent& CameraBarComponent::Make(engine::SceneObject& scene) {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece place = Column(scene, "Camera bar").Align(Align::Center);
    // The 8 are the row's padding of 4 above and below the buttons, 54 in all.
    place.Dock(Align::Bottom, BUTTON_HEIGHT + 8, isPhone ? engine::Insets(12) : engine::Insets(8, 20));
    Piece bar =
        Row(place).Padding(4).Gap(2).Align(Align::Center).Box(Theme::Current().white, Theme::Floating());
    if (isPhone) bar.FillWidth().MaxWidth(WIDTH_WITH_WORD);
    bar.Add<CoversView>().from = ScreenEdge::Bottom;
    return bar.Add<CameraBarComponent>();
}

void CameraBarComponent::OnCreated() {
    Owner().Add<engine::ElementGroup>().SetName(Localized("BAR_31", "Vista"));
    AddView(Action::TwoDimensions, "2D");
    AddView(Action::ThreeDimensions, "3D");
    AddWalk();
    AddView(Action::show360, "360°");
    Piece gap = Row(Owner()).Padding({CurrentPlatform() == BuildPlatform::Mobile ? 4.f : 8.f, 0});
    Element(gap, "Line").Size(1, 24).Box(Theme::Current().line);
    // Keeps the padded element and not the line inside it, so that hiding it takes the gap away
    // too.
    line = gap;
    AddTool(Action::ShowHidePlaneHiderToggle, "blueprint", Localized("BAR_20", "Mostrar plano importado"));
    AddTool(Action::Recenter, "corners-out", Localized("BAR_21", "Centrar"));
    // The screenshot button gets a row of its own because two places hide it: OnShowHideCameraBar
    // switches the button, and OnAfterFrame the row. On a single object each would overwrite the
    // other's decision.
    screenshot = Row(Owner(), "Screenshot");
    Keep(Action::ScreenShot, IconButton(*screenshot, "camera", Localized("BAR_02", "Captura de pantalla")));
    AddPictures();

    UIEvents::OnCameraPanelButtonClick.Add(this, &CameraBarComponent::OnCameraPanelButtonClick);
    UIEvents::OnShowHideCameraBar.Add(this, &CameraBarComponent::OnShowHideCameraBar);
    SceneEvents::OnActiveCorrectCameraToggle.Add(this, &CameraBarComponent::MarkView);
    UIEvents::OnEnableDisableCameraToggleInTransition.Add(this, [this](bool isInteractable) {
        for (const auto& [action, button] : toggleList) button->SetInteractable(isInteractable);
    });
    UIEvents::OnShowHidePlaneHiderToggle.Add(this, [this](bool isVisible) {
        // Remembered and not applied directly, since the tool also depends on the view.
        offersFloorPlan = isVisible;
        ShowFloorPlanTool();
    });
    // A bar may be made long after a plan was imported or a view chosen, so it asks for both.
    // MarkView comes last: it needs the buttons in toggleList, and it ends by showing the plan
    // tool according to offersFloorPlan.
    offersFloorPlan = FloorPlanCanvas::Instance()->HasPicture();
    MarkView(SceneCameraManager::mainCamera->Get<SceneCameraManager>()->ShownMode()->Button());
}

// A panel leaves a tablet little of the scene's width, and phones have little. Then screenshots are left to
// the panel of pictures, which makes them too.
void CameraBarComponent::OnAfterFrame() {
    constexpr ViewSettings<float> ROOM_FOR_ALL{.Tablet = 372, .Mobile = 348, .Desktop = 372};
    const bool hasPlanTool = toggleList[Action::ShowHidePlaneHiderToggle]->IsActive();
    // The plan tool comes and goes, so its width is taken off first. On a desktop, a parent of 400
    // is enough without the tool, but with it 400 - 46 = 354 is less than 372 and the bar counts
    // as narrow.
    const float room = Get<engine::RectTransform>()->Parent()->Size().x - (hasPlanTool ? BUTTON_HEIGHT : 0);
    const bool isNarrow = room < ROOM_FOR_ALL.GetSettingByCurrentPlatform();
    // Asks the button and not its row. Were the row counted, a screenshot once hidden for lack of
    // room would never come back.
    const bool isOffered = toggleList[Action::ScreenShot]->Owner().IsActiveSelf();
    // It gives way only while the pictures button is shown, as otherwise nothing would be left to
    // make one with.
    screenshot->SetActive(isOffered && !(isNarrow && pictures->Owner().IsActiveSelf()));
    // Phones have no such word: AddWalk sets it only on the other platforms.
    if (!walkWord) return;
    walkWord->Owner().SetActive(room >= WIDTH_WITH_WORD);
}

// --- Its buttons ---

void CameraBarComponent::AddView(Action action, const std::string& name) {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece button = TextButton(Owner(), name, Theme::Current().Quiet()).Padding({isPhone ? 0.0f : 14.0f, 0});
    Keep(action, button);
    button.Get<engine::Label>().SetOverflow(engine::Overflow::Show);
    // Has to come after Keep, whose Fit makes every button a square of 46. Here the width follows
    // the word again, and only the height stays.
    if (!isPhone) button.Rect().SetSizing(engine::Sizing::Content, engine::Sizing::Own);
}

void CameraBarComponent::AddWalk() {
    const std::string name = Localized("BAR_24", "Paseo");
    constexpr const char* ICON = "person-simple-walk";
    if (CurrentPlatform() == BuildPlatform::Mobile) {
        Keep(Action::WalkMode, IconButton(Owner(), ICON, name));
    } else {
        // The name is given to the button as well as to its word, because OnAfterFrame may hide
        // the word.
        Piece button =
            TextButton(Owner(), name, Theme::Current().Quiet(), ICON).Padding({14, 0}).Called(name);
        Keep(Action::WalkMode, button);
        walkWord = button;
        button.Rect().SetSizing(engine::Sizing::Content, engine::Sizing::Own);
    }
    // Taken from toggleList so that it serves both branches, which is why Keep must have run.
    toggleList[Action::WalkMode]->Owner().Add<FPSDragAndDrop>();
}

void CameraBarComponent::AddTool(Action action, const char* icon, const std::string& name) {
    Keep(action, IconButton(Owner(), icon, name));
}

void CameraBarComponent::AddPictures() {
    // Opens a panel and raises no camera action, so it is not in toggleList. Code that goes
    // through that list doesn't reach this button and has to treat it separately.
    Piece tool = Fit(IconButton(Owner(), "image", Localized("WLK_03", "Imágenes")));
    pictures = tool;
    const auto showIfOffered = [this] { pictures->Owner().SetActive(PanelRender::IsOffered()); };
    showIfOffered();
    // The service's settings come only after the sign-in.
    BrokerEventManager::editorModeOnEvent.Add(this, showIfOffered);
    pictures->onClick.Add(this, [this] {
        // The button is chosen while its panel is shown, so a second tap closes the panel.
        if (pictures->IsChosen()) return UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
        EditionManager::Instance()->DeselectSelectedObject();
        UIEvents::Trigger_AnimClosePanel(PanelContainer::TOP);
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::RENDER, {});
    });
    UIEvents::OnPanelShown.Add(this, &CameraBarComponent::OnPanelShown);
}

void CameraBarComponent::OnPanelShown(PanelContainer container, PanelType type) {
    // Panels of other containers are passed over; otherwise one opening at the top would take the
    // mark away while the pictures are still shown.
    if (container == PanelContainer::SIDE) pictures->SetChosen(type == PanelType::RENDER);
}

Piece CameraBarComponent::Fit(Piece piece) {
    piece.Size(BUTTON_HEIGHT, BUTTON_HEIGHT);
    // On a phone the buttons share the width of the bar; elsewhere they stay square.
    return CurrentPlatform() == BuildPlatform::Mobile ? piece.FillWidth() : piece;
}

// Sizes the button, makes its tap raise the action and files it under that action. A caller who
// wants another width must set it afterwards.
void CameraBarComponent::Keep(Action action, Piece piece) {
    Fit(piece);
    auto& button = piece.Get<engine::Button>();
    button.onClick.Add(this, [action] { UIEvents::Trigger_OnCameraPanelButtonClick(action); });
    toggleList[action] = button;
}

void CameraBarComponent::MarkView(Action view) {
    // At most one of the four is chosen. An action that isn't among them leaves all four unmarked.
    for (const Action action :
         {Action::TwoDimensions, Action::ThreeDimensions, Action::WalkMode, Action::show360})
        toggleList[action]->SetChosen(action == view);
    isFromAbove = view == Action::TwoDimensions;
    ShowFloorPlanTool();
}

// An imported floor plan is only seen from above.
void CameraBarComponent::ShowFloorPlanTool() {
    engine::Button& tool = *toggleList[Action::ShowHidePlaneHiderToggle];
    // A plan imported while the home is seen in 3D stays without its tool until the view changes
    // to 2D, when MarkView calls this again.
    tool.Owner().SetActive(offersFloorPlan && isFromAbove);
    tool.SetChosen(FloorPlanCanvas::Instance()->IsVisible());
}

// --- What they do ---

// Whoever orders a picture is looking for the best view of it.
void CameraBarComponent::MakeRoomForView() const {
    // A chosen pictures button means that their panel is open, and that one stays. Any other side
    // panel is closed.
    if (!pictures->IsChosen()) UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
}

void CameraBarComponent::OnCameraPanelButtonClick(Action action) {
    SceneCameraManager& camera = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
    // Happens for every action, even those that leave the camera as it is.
    UIEvents::Trigger_AnimClosePanel(PanelContainer::TOP);
    switch (action) {
        case Action::TwoDimensions:
            MakeRoomForView();
            return camera.SetMode(camera.panController.get(), false, true);
        case Action::ThreeDimensions:
            HintPopupController::Instance()->CloseHintPopup();
            MakeRoomForView();
            // There may be no current mode yet, so that is checked before asking whether it is a
            // tour.
            return camera.SetMode(camera.orbitController.get(),
                                  camera.currentMode && camera.currentMode->IsTour(), true);
        case Action::Recenter:
            return camera.ResetCamera();
        case Action::ScreenShot:
            return UIEvents::Trigger_TakeScreenshot();
        case Action::ShowHidePlaneHiderToggle:
            // The canvas is switched first, because ShowFloorPlanTool reads the mark of the tool
            // from it.
            FloorPlanCanvas::Instance()->SetVisible(!FloorPlanCanvas::Instance()->IsVisible());
            return ShowFloorPlanTool();
        case Action::WalkMode:
            HintPopupController::Instance()->CloseHintPopup();
            MakeRoomForView();
            return FPSDragAndDrop::ActivateWalkMode();
        case Action::show360:
            HintPopupController::Instance()->CloseHintPopup();
            // Goes further than MakeRoomForView, which would leave the panel of pictures open.
            UIEvents::Trigger_KillAnyOpenPanel();
            return camera.SetMode(camera.show360Controller.get(), false, true);
    }
}

// Without exclusions the whole bar is switched. Otherwise the listed buttons stay as they are and
// the others are switched one by one, along with the line and the pictures.
void CameraBarComponent::OnShowHideCameraBar(bool isVisible, const std::vector<Action>& exclusions) {
    if (exclusions.empty()) return Owner().SetActive(isVisible);
    for (const auto& [action, button] : toggleList) {
        const bool isListed = std::find(exclusions.begin(), exclusions.end(), action) != exclusions.end();
        if (!isListed) button->Owner().SetActive(isVisible);
    }
    line->SetActive(isVisible);
    pictures->Owner().SetActive(isVisible && PanelRender::IsOffered());
    // The loop has switched the plan tool like the rest, so its own two conditions are applied
    // again.
    ShowFloorPlanTool();
    if (CurrentPlatform() != BuildPlatform::Mobile) return;
    // Few tools stand close together.
    const auto shown = std::count_if(toggleList.begin(), toggleList.end(),
                                     [](const auto& one) { return one.second->Owner().IsActiveSelf(); });
    // Three tools left over get 3 * 54 = 162. Showing the rest again restores the full width.
    Piece(Owner()).MaxWidth(isVisible ? WIDTH_WITH_WORD : static_cast<float>(shown) * (BUTTON_HEIGHT + 8));
}

}  // namespace app
