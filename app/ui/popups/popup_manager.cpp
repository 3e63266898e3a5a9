/*
 * Keeps popups in a stack, with a separate place for one overlay above it, and passes Enter and
 * Escape to the topmost. An opening event picks a class from the templates, builds and fills the
 * popup and puts it in its place; a closing event takes it out and tells an opener that is still
 * waiting. After opening, closing one or hiding, ShowTop() brings the blocker, the order on screen
 * and isAnyPopupOpened in line with what Top() finds; closing all sets blocker and flag itself.
 */
#include "app/ui/popups/popup_manager.h"

#include "app/core/keys.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/loading.h"
#include "app/ui/popups/multiple_button_alert_popup.h"
#include "app/ui/popups/popup_alert.h"
#include "app/ui/popups/popup_confirm.h"
#include "app/ui/popups/popup_input.h"
#include "app/ui/popups/popup_input_with_toggle.h"
#include "app/ui/popups/popup_shared_code.h"
#include "app/ui/popups/turntable_popup.h"
#include "engine/input/input.h"
#include "engine/time/log.h"
#include "engine/ui/interface.h"

namespace app {

using engine::Control;
using engine::Interface;
using engine::Theme;

static bool IsOverlay(PopupType type) {
    return type == PopupType::CONNECTION_ALERT || type == PopupType::ACCESS_DENIED_ALERT;
}

// With fewer options such a popup would show buttons that do nothing, and no way out.
static size_t LeastOptions(PopupType type) {
    if (type == PopupType::MODELER_SUCCESSFUL_ALERT) return 4;
    const bool hasTwoActions =
        type == PopupType::PAYMENT_SUCCESSFUL_ALERT || type == PopupType::MODELER_OVERWRITE_ALERT;
    return hasTwoActions ? 2 : 0;
}

void PopupManager::OnCreated() {
    // Static, so it would keep what an earlier manager has left.
    isAnyPopupOpened = false;
    for (const PopupType type : {PopupType::ALERT, PopupType::ALERT_WITH_CHOICE, PopupType::MEMORY_ALERT,
                                 PopupType::CONNECTION_ALERT, PopupType::ACCESS_DENIED_ALERT}) {
        SetTemplate<PopupAlert>(type);
    }
    SetTemplate<PopupConfirm>(PopupType::CONFIRM);
    SetTemplate<PopupInput>(PopupType::INPUT);
    SetTemplate<PopupDobleInput>(PopupType::DOBLE_INPUT);
    SetTemplate<PopupSharedCode>(PopupType::SHARED_CODE);
    SetTemplate<MultipleButtonAlertPopup>(PopupType::PAYMENT_SUCCESSFUL_ALERT);
    SetTemplate<MultipleButtonAlertPopup>(PopupType::MODELER_OVERWRITE_ALERT);
    SetTemplate<PopupTurntable>(PopupType::TURNTABLE);

    blocker = engine::build::Element(Owner(), "Blocker").Stretch().Box(Theme::Current().scrim).Hidden();
    UIEvents::OnPopupOpen.Add(this, &PopupManager::PopupOpen);
    UIEvents::OnPopupKill.Add(this, &PopupManager::PopupKill);
    UIEvents::OnPopupKillAll.Add(this, &PopupManager::PopupKillAll);
    UIEvents::OnShowHidePopup.Add(this, &PopupManager::ShowHidePopups);
}

// --- Opening ---

void PopupManager::PopupOpen(PopupType type, const std::string& title, const std::string& message,
                             const Options& extraOptions) {
    const size_t needed = LeastOptions(type);
    if (extraOptions.size() < needed) {
        return engine::Log::Error(needed == 4 ? "MultipleButtonAlertPopup must have 4 parameters"
                                              : "MultipleButtonAlertPopup must have at least 2 parameters");
    }
    const auto found = templates.find(type);
    if (found == templates.end()) {
        return engine::Log::Warning("There is no popup of kind " + std::to_string(static_cast<int>(type)));
    }
    // Title and message take indexes 0 and 1, so the first extra option is read at 2.
    Options args{title, message};
    args.insert(args.end(), extraOptions.begin(), extraOptions.end());
    // Taken off before the options are counted or read. Without extra options the last one is the
    // message, which is no AnswerTo.
    const auto opener = OptionAt<AnswerTo>(args, args.size() - 1);
    if (opener) args.pop_back();
    // Title, message, two labels and a placeholder make 5; a sixth is the label of a toggle and
    // calls for the larger class.
    const bool asksForMore = type == PopupType::INPUT && args.size() > 5;

    const engine::Ref<Popup> opened =
        CreatePopup(type, asksForMore ? &Make<PopupInputWithToggle> : found->second, args);
    opened->opener = opener;
    if (IsOverlay(type)) {
        // The new overlay is in place before the old one's opener hears CLOSED.
        CleanPopup(std::exchange(temporalPopup, opened));
    } else {
        openedPopUp.push_back(opened);
    }
    isAnyPopupOpened = true;
    ShowTop();
    // One that opens behind an overlay doesn't take the keyboard.
    if (Top() == opened.Get()) Interface::Select(opened->First());
    if (type != PopupType::PROJECT_SELECTOR) return;
    UIEvents::Trigger_KillAnyOpenPanel();
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

// The order matters: Build() of an alert reads myType, Populate() fills the labels that Build()
// has made, and Listen() needs the finished buttons and fields.
Popup& PopupManager::CreatePopup(PopupType type, Template make, const Options& args) {
    engine::build::Piece place = engine::build::Element(Owner(), "Popup").Stretch();
    place.Add<engine::ElementGroup>().SetModal(true);
    Popup& popup = make(place);
    popup.myType = type;
    popup.Build();
    popup.Populate(args);
    popup.Listen();
    return popup;
}

// --- Closing ---

void PopupManager::PopupKill(PopupType type) {
    // The type just tells an overlay from the rest: otherwise the latest one closes, so killing
    // ALERT also closes a CONFIRM that is on top.
    engine::Ref<Popup> closed;
    if (IsOverlay(type)) {
        closed = std::exchange(temporalPopup, {});
    } else if (!openedPopUp.empty()) {
        closed = openedPopUp.back();
        openedPopUp.pop_back();
    }
    // Before cleaning, so that an opener who hears CLOSED finds the lists and the flag up to date.
    ShowTop();
    CleanPopup(closed);
}

void PopupManager::PopupKillAll() {
    openedPopUp.insert(openedPopUp.begin(), hiddenPopUp.begin(), hiddenPopUp.end());
    hiddenPopUp.clear();
    while (!openedPopUp.empty()) {
        const engine::Ref<Popup> last = openedPopUp.back();
        openedPopUp.pop_back();
        CleanPopup(last);
    }
    // An overlay stays until it is answered.
    blocker->SetActive(false);
    isAnyPopupOpened = false;
}

void PopupManager::CleanPopup(const engine::Ref<Popup>& popup) {
    if (!popup) return;
    // Taken out now and called last, when the popup has let go of the keyboard and is on its way
    // out.
    const AnswerTo unanswered = std::exchange(popup->opener, nullptr);
    popup->UnSubscribe();
    Interface::Leave(popup->Owner());
    popup->Activate(false);
    engine::Scene::Destroy(&popup->Owner());
    if (unanswered) unanswered(Answer::CLOSED, "");
}

// Those that open meanwhile are shown.
void PopupManager::ShowHidePopups(bool enable) {
    auto& from = enable ? hiddenPopUp : openedPopUp;
    auto& to = enable ? openedPopUp : hiddenPopUp;
    for (const auto& popup : from) popup->Activate(enable);
    // The order of opening survives both ways: with A hidden and B opened since, showing gives A,
    // B in the stack, and hiding gives A, B among the hidden.
    to.insert(enable ? to.begin() : to.end(), from.begin(), from.end());
    from.clear();
    ShowTop();
}

// --- Who is on top ---

Popup* PopupManager::Top() const {
    if (temporalPopup) return temporalPopup.Get();
    return openedPopUp.empty() ? nullptr : openedPopUp.back().Get();
}

void PopupManager::ShowTop() {
    Popup* top = Top();
    isAnyPopupOpened = top != nullptr;
    blocker->SetActive(top != nullptr);
    if (!top) return;
    // An overlay hides the latest popup of the stack; those further down stay active behind the
    // blocker.
    if (!openedPopUp.empty()) openedPopUp.back()->Activate(!temporalPopup);
    // Both go to the end in turn, so the blocker lands right below the top one: of four children,
    // it gets index 3 and then 2.
    blocker->SetIndex(static_cast<int>(Owner().Children().size()) - 1);
    top->Owner().SetIndex(static_cast<int>(Owner().Children().size()) - 1);
}

void PopupManager::OnFrame() {
    Popup* top = Top();
    if (!top || !top->IsActive() || Loading::isCovering) return;
    // Escape comes first and ends the frame, since its click may already have closed the popup.
    if (top->WayOut() && keys::LEAVE.Take()) return top->WayOut()->Click();
    if (top->OKButton && keys::CONFIRM.Take()) top->OKButton->Click();
}

}  // namespace app
