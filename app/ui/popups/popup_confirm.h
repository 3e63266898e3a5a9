// A question with two answers. The cross leaves it without any.
#pragma once

#include <functional>

#include "app/ui/popups/popup.h"

namespace app {

// Arguments after title and message: the labels of both buttons, then an action for each, which runs before
// the answer goes out; last, whether the first one destroys something.
class PopupConfirm : public Popup {
public:
    void Build() override;
    void Populate(const Options& args) override;
    void PopupOK() override;
    void PopupCancel() override;
    void PopupClose() override;
    engine::Control* First() const override { return destroys ? cancelButton.Get() : Popup::First(); }

private:
    std::function<void()> okAction, cancelAction;
    bool destroys = false;
};

}  // namespace app
