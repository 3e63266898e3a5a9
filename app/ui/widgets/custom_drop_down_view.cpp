/*
 * Runs a form whose steps are filled in from top to bottom. When a body is completed or reopened
 * it tells its header, which shows the matching view through the body's Open or Close and then
 * calls _itemCompleted; on completion the form opens the next unfinished step or reports itself
 * complete. A click changes the header's state alone and leaves the body's as it was. AddStep
 * comes first, then the caller sets the body's fill functions, and then InitialiseComponents
 * builds the views.
 */
#include "app/ui/widgets/custom_drop_down_view.h"

#include "app/core/style/edition_color.h"
#include "engine/ui/interface.h"

namespace app {

using namespace engine::build;
using engine::Theme;

// --- A step's views ---

void DropdownItemOpenedView::CompleteView() {
    _bodyView->CompleteBodyView();
}

void DropDownItemCompletedView::ReStartItem() {
    Close();
    _bodyView->ReOpenBodyView();
}

// --- A step's body ---

void DropdownItemControllerView::Initialise(DropDownHeaderView& header) {
    _header = header;
    MakeView(_openItemView, openBody);
    MakeView(_closeItemView, completedBody);
    // A step with nothing to fill in counts as completed from here on, and ActivateNextItem skips
    // it.
    if (!_openItemView && _closeItemView) ChangeState(State::Completed);
}

template <class View>
void DropdownItemControllerView::MakeView(engine::Ref<View>& view, const std::function<void(View&)>& fill) {
    // A view is built once; a later call keeps it as it is.
    if (view || !fill) return;
    view = Column(Owner(), "View").FillWidth().Hidden().Add<View>();
    view->_bodyView = *this;
    fill(*view);
}

void DropdownItemControllerView::ChangeState(State state) {
    // Must be set first: the header calls back into Open or Close, which choose the view by
    // _state.
    _state = state;
    if (state == State::Completed) _header->ChangeState(DropDownHeaderView::State::Completed);
    if (state == State::Open) _header->ChangeState(DropDownHeaderView::State::Open);
    if (state == State::Closed) _header->CloseItem();
}

void DropdownItemControllerView::Open() {
    ShowViews(_state == State::Open, _state != State::Open);
}

void DropdownItemControllerView::Close() {
    // A completed step still shows its short view when closed; CloseCompletely hides that too.
    ShowViews(false, _state == State::Completed);
}

void DropdownItemControllerView::CloseCompletely() {
    ShowViews(false, false);
}

void DropdownItemControllerView::CloseItem() {
    if (_state != State::Completed) return;
    CloseCompletely();
    // The header stays Completed here, because its CloseItem leaves a completed one alone, so the
    // form still counts the step.
    ChangeState(State::Closed);
}

void DropdownItemControllerView::OpenItem() {
    if (_state == State::Closed) ChangeState(State::Completed);
}

void DropdownItemControllerView::ShowViews(bool opened, bool completed) {
    Owner().SetActive(opened || completed);
    if (_openItemView) opened ? _openItemView->Open() : _openItemView->Close();
    if (_closeItemView) completed ? _closeItemView->Open() : _closeItemView->Close();
}

// --- A step's header ---

void DropDownHeaderView::ChangeState(State newState) {
    state = newState;
    const bool isOpen = state == State::Open;
    arrow->Element().SetRotation(isOpen ? 180 : 0);
    arrow->Owner().SetActive(state != State::Completed);
    // No mark on a step that had nothing to fill in.
    done->SetActive(state == State::Completed && bodyView->openBody);
    isOpen ? bodyView->Open() : bodyView->Close();
    if (isOpen) TakeFocus();
    if (state != State::Close && _itemCompleted) _itemCompleted(state == State::Completed);
}

void DropDownHeaderView::TakeFocus() {
    // Focus moves only if nothing holds it, so it isn't taken from a control in use.
    if (!engine::Interface::Selected()) _button->Select();
}

void DropDownHeaderView::CloseItem() {
    if (state != State::Completed) ChangeState(State::Close);
}

void DropDownHeaderView::ShowStep() const {
    // The header sits on the button, whose parent is the whole step with title and body.
    engine::Interface::Reveal(*Owner().Parent()->Get<engine::RectTransform>());
}

void DropDownHeaderView::OnDropDownClicked() {
    if (state == State::Completed) return;
    ChangeState(state == State::Open ? State::Close : State::Open);
    if (state == State::Open) engine::Routines::Start(ShowOnceOpened(), Id());
}

engine::Routine DropDownHeaderView::ShowOnceOpened() {
    co_await engine::NextFrame();  // the form may grow with it, until all is in sight
    ShowStep();
}

// --- The form ---

DropdownItemControllerView& CustomDropDownView::AddStep(const std::string& title) {
    Piece step = Column(Owner(), title).FillWidth();
    Piece button = EmptyButton(step, Theme::Current().Quiet()).FillWidth().Height(52).InRow().Gap(10);
    button.Align(engine::Align::Left).Padding({4, 0});
    auto& header = button.Add<DropDownHeaderView>();
    header._button = button;
    Piece done = Symbol(button, "check-circle", 22).Tint(EditionColor(ApplicationColor::StockColor)).Hidden();
    done.Get<engine::Icon>().SetSolid(true);
    header.done = done;
    Text(button, title, {17, 24, 700, 2}).FillWidth();
    header.arrow = Symbol(button, "caret-down", 18);
    header._button->onClick.Add(&header, &DropDownHeaderView::OnDropDownClicked);
    Piece body = Column(step, "Body").FillWidth().Padding({4, 4, 6, 16}).Hidden();
    Divider(step);
    header.bodyView = body.Add<DropdownItemControllerView>();
    _headerViews.push_back(header);
    return *header.bodyView;
}

void CustomDropDownView::InitialiseComponents() {
    for (const auto& header : _headerViews) {
        header->CloseItem();
        header->bodyView->Initialise(*header);
        header->CloseItem();
        // Set last, so a step completed by Initialise doesn't open the next one yet.
        header->_itemCompleted = [this](bool isCompleted) { OnItemVisibilityChanged(isCompleted); };
    }
}

void CustomDropDownView::OnItemVisibilityChanged(bool isCompleted) {
    isCompleted ? ActivateNextItem() : UnCompleteDropdown();
}

void CustomDropDownView::ActivateNextItem() {
    if (_completedCustomDropDownView || _headerViews.empty()) return;
    // The last step is left out: with four steps, 0 to 2 are looked at, and a form of one step is
    // complete at once.
    for (size_t i = 0; i + 1 < _headerViews.size(); ++i) {
        DropDownHeaderView& next = *_headerViews[i];
        if (next.GetState() == DropDownHeaderView::State::Completed) continue;
        // Read before UnCompleteItem, which makes the state Open.
        const bool isNew = next.GetState() == DropDownHeaderView::State::Close;
        next.UnCompleteItem();
        // People are where the step before it ended, and it has become shorter since.
        if (isNew && i > 0) next.ShowStep();
        return;
    }
    CompleteDropdown();
    _headerViews.back()->ShowStep();
    _headerViews.back()->TakeFocus();
}

void CustomDropDownView::TellCompletion(bool isComplete) {
    if (_completedCustomDropDownView == isComplete) return;
    // Set before the call, so a handler that comes back in here with the same answer ends at the
    // check above.
    _completedCustomDropDownView = isComplete;
    if (_onDropdownCompletion) _onDropdownCompletion(isComplete);
}

}  // namespace app
