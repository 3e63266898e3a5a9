/*
 * Puts an accept button beside the ruler and turns the typed length into a scale for the imported
 * picture. The button leads to AskForLength, whose answer goes to OnPopupResponse; a wrong length
 * leads back to the question, and a cancelled one leaves the ruler where it is. While the ruler
 * waits there is no editing mode, and an accepted length brings the idle mode back.
 */
#include "app/editing/plans/distance_drag_and_drop_plane.h"

#include <algorithm>

#include "app/core/texts/length.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/popups/ask.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/floor_plan_canvas.h"

namespace app {

using namespace engine::build;
using engine::Vector2;

static constexpr float SHORTEST = 0.05f;  // distance of the handles that measures anything
static constexpr float LONGEST = 1000;    // length that a home's drawing may have

void DistanceDragAndDropPlane::OnCreated() {
    DragAndDrop::OnCreated();
    Piece accept =
        TextButton(*marks, Localized("POP_00", "Aceptar"), engine::Theme::Current().Scene(), "check");
    accept.Pin(engine::Align::BottomLeft).Rect().SetPivot({0.5f, 0.5f});
    accept.Add<ClearOfHints>();
    okButton = accept.Get<engine::Button>();
    okButton->onClick.Add(this, [this] {
        HintPopupController::Instance()->CloseHintPopup();
        AskForLength();
    });
}

// Not before, since the way to the plan ends in the idle mode.
void DistanceDragAndDropPlane::OnStart() {
    EditionManager::Instance()->SetNullState();
}

// Beyond the first handle; where the screen ends there, beyond the other, or else below the line.
void DistanceDragAndDropPlane::Follow() {
    // The measured distance is the divisor in OnPopupResponse, so handles that lie on each other
    // must not get that far.
    okButton->SetInteractable(Distance() >= SHORTEST);
    constexpr float GAP = 24;
    auto& button = *okButton->Get<engine::RectTransform>();
    const engine::Rect free = FreeView::OnScreen();
    const Vector2 half = button.Size() / 2, from = handles[0].OnScreen(), to = handles[1].OnScreen();
    // Two equal points have no direction to normalize, so the button then goes to the right.
    const Vector2 way = from == to ? Vector2{1, 0} : (from - to).Normalized();
    // The smaller quotient is the way from the button's centre to its edge in this direction. For
    // a level line and a half size of 60 by 20 these are 60 / 1 and 20 / 0, which is infinite, so
    // the centre lies 24 + 60 = 84 units beyond the handle.
    const Vector2 beyond = way * (GAP + std::min(half.x / std::fabs(way.x), half.y / std::fabs(way.y)));
    const Vector2 below = (from + to) / 2 - Vector2{0, GAP + half.y};
    // The limits are for the button's centre, hence the half size on each side. Clamping needs the
    // free view to be at least as large as the button.
    const Vector2 lowest = engine::Vector2{free.Left(), free.Bottom()} + half;
    const Vector2 highest = engine::Vector2{free.Right(), free.Top()} - half;
    // The first place that clamping leaves unchanged wins. If none fits whole, the last one stays,
    // moved inside the free view.
    for (const Vector2 place : {from + beyond, to - beyond, below}) {
        const Vector2 inside{std::clamp(place.x, lowest.x, highest.x),
                             std::clamp(place.y, lowest.y, highest.y)};
        button.SetAnchoredPosition(inside);
        if (inside == place) return;
    }
}

// --- The length ---

void DistanceDragAndDropPlane::AskForLength() {
    const TextQuestion question{
        .title = Localized("POP_22", "Escala del plano"),
        .message = Localized("POP_23", "Escribe la medida en metros que aparece en el plano"),
        .placeholder = Localized("POP_24", "Medida en metros"),
        .yes = Localized("POP_00", "Aceptar"),
        .no = Localized("POP_01", "Cancelar"),
        .missing = Localized("PLN_06", "Escribe una medida")};
    // The ruler may be gone before the answer comes, so the callback holds a reference that it can
    // test. No text means that people cancelled.
    Ask(question).Then([self = engine::Ref(*this)](const std::optional<std::string>& typed) {
        if (self && typed) self->OnPopupResponse(*typed);
    });
}

void DistanceDragAndDropPlane::OnPopupResponse(const std::string& typed) {
    const std::optional<float> length = ReadLength(typed);
    if (!length || *length <= 0 || *length > LONGEST) {
        Tell(Notice{.title = Localized("POP_02", "Error"),
                    .message = Localized(
                        "PLN_04", "Esta medida no es correcta. Escríbela en metros, por ejemplo 3,50.")})
            .Then([self = engine::Ref(*this)] {
                if (self) self->AskForLength();
            });
        return;
    }
    // The factor is the true length over the measured one: a line of 4 m on the plan that is typed
    // as 8 makes the picture twice as large.
    FloorPlanCanvas::Instance()->Scale(*length / Distance());
    UIEvents::Trigger_SetBuildMode(false, false, false);
    EditionManager::Instance()->SetIdleState();
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::BUILD, {});
    HintPopupController::Instance()->ShowHintPopupLocation("HINT_00");
    SceneCameraManager::mainCamera->Get<SceneCameraManager>()->ResetCamera();
}

}  // namespace app
