// A form of steps, one below the other, that are filled in one after another.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/time/event.h"
#include "engine/time/routine.h"
#include "engine/ui/build.h"

namespace app {

class CustomDropDownView;
class DropDownHeaderView;
class DropdownItemControllerView;

// What a step shows: while it is being filled in, or afterwards in short.
class DropDownItemView : public engine::Component {
public:
    void Open() { Owner().SetActive(true); }
    void Close() { Owner().SetActive(false); }

protected:
    friend class DropdownItemControllerView;
    engine::Ref<DropdownItemControllerView> _bodyView;
};
class DropdownItemOpenedView : public DropDownItemView {
public:
    void CompleteView();  // what was entered is accepted
};
class DropDownItemCompletedView : public DropDownItemView {
public:
    void ReStartItem();  // to change it
};

// The body of a step. A step without an opened view is complete from the beginning.
class DropdownItemControllerView : public engine::Component {
public:
    enum class State { Open = 0, Closed = 1, Completed = 2 };

    // They fill the views; none: the step has no such view. Before the form is initialised.
    std::function<void(DropdownItemOpenedView&)> openBody;
    std::function<void(DropDownItemCompletedView&)> completedBody;

    void Initialise(DropDownHeaderView& header);
    State GetState() const { return _state; }
    void ChangeState(State state);
    void Open();
    void Close();
    void CompleteBodyView() { ChangeState(State::Completed); }
    void ReOpenBodyView() { ChangeState(State::Open); }
    // A completed step can be put away, and shown again as it was.
    void CloseItem();
    void OpenItem();
    void CloseCompletely();

private:
    template <class View>
    void MakeView(engine::Ref<View>& view, const std::function<void(View&)>& fill);
    void ShowViews(bool opened, bool completed);

    State _state = State::Open;
    engine::Ref<DropDownHeaderView> _header;
    engine::Ref<DropdownItemOpenedView> _openItemView;
    engine::Ref<DropDownItemCompletedView> _closeItemView;
};

// The title of a step, which opens and closes it.
class DropDownHeaderView : public engine::Component {
public:
    enum class State { Open = 0, Completed = 1, Close = 2 };

    engine::Ref<engine::Button> _button;
    engine::Ref<engine::Icon> arrow;
    engine::Ref<engine::SceneObject> done;  // a mark on what people have filled in
    engine::Ref<DropdownItemControllerView> bodyView;

    State GetState() const { return state; }
    void ChangeState(State newState);
    void CloseItem();
    void UnCompleteItem() { ChangeState(State::Open); }
    void OnDropDownClicked();  // nothing on a completed one
    void TakeFocus();          // from a step that has closed around it
    void ShowStep() const;     // it may lie outside of the part of the form that is in sight

private:
    friend class CustomDropDownView;
    engine::Routine ShowOnceOpened();

    State state = State::Close;
    std::function<void(bool isCompleted)> _itemCompleted;
};

// Completing a step opens the next one that isn't. The form is complete once all but the last are; what the
// last one shows is its owner's business.
class CustomDropDownView : public engine::Component {
public:
    std::function<void(bool isComplete)> _onDropdownCompletion;

    DropdownItemControllerView& AddStep(const std::string& title);
    void InitialiseComponents();  // closes all steps
    void ActivateNextItem();
    void CompleteDropdown() { TellCompletion(true); }
    void UnCompleteDropdown() { TellCompletion(false); }
    void OnItemVisibilityChanged(bool isCompleted);
    void OnCleanComponents() { _headerViews.clear(); }
    const std::vector<engine::Ref<DropDownHeaderView>>& Headers() const { return _headerViews; }

private:
    void TellCompletion(bool isComplete);

    std::vector<engine::Ref<DropDownHeaderView>> _headerViews;
    bool _completedCustomDropDownView = false;
};

}  // namespace app
