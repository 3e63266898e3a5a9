/*
 * Keeps a stack of levels on top of the plain header. AddLevel stores the title being left with
 * the action that leads back; ReturnPreviousLevel, reached by button or event, undoes the latest.
 */
#include "app/ui/panels/component_header_back.h"

#include "app/ui/events/panel_events.h"

namespace app {

void ComponentHeaderBack::Build(const std::string& title) {
    ComponentHeader::Build(title);
    backButton->onClick.Add(this, &ComponentHeaderBack::ReturnPreviousLevel);
    UIEvents::OnHeaderBackButtonAddLevel.Add(this, &ComponentHeaderBack::AddLevel);
    UIEvents::OnHeaderBackButtonReturnBeforeLevel.Add(this, &ComponentHeaderBack::ReturnPreviousLevel);
}

// From "A", adding "B" stores "A" with the action; going back runs it, shows "A" and hides the
// button.
void ComponentHeaderBack::AddLevel(const std::function<void()>& backButtonAction, const std::string& title) {
    backButtonActions.push_back({backButtonAction, titleLabel->Text()});
    SetTitle(title);
    ShowWayBack(true);
}

void ComponentHeaderBack::ReturnPreviousLevel() {
    if (backButtonActions.empty()) return;
    // Taken off the stack before its action runs, so an action that changes the levels finds the
    // stack already up to date.
    const Level before = std::move(backButtonActions.back());
    backButtonActions.pop_back();
    if (before.backButtonAction) before.backButtonAction();
    SetTitle(before.title);
    ShowWayBack(!backButtonActions.empty());
}

}  // namespace app
