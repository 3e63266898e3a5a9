// Something has happened, and there are two ways to go on. Each kind has texts of its own.
#pragma once

#include <functional>

#include "app/ui/popups/popup.h"

namespace app {

// Arguments after title and message, which it doesn't show: what the left button does, what the right one
// does, and what happens when the popup is cancelled. Cancelling closes every popup.
class MultipleButtonAlertPopup : public Popup {
public:
    using Action = std::function<void()>;

    void Build() override;
    void Populate(const Options& args) override;
    void UnSubscribe() override;
    void PopupOK() override;      // the right button
    void PopupCancel() override;  // the left one
    void PopupClose() override;
    engine::Control* First() const override;

protected:
    virtual void AddContent(Piece) {}  // between texts and buttons

private:
    void OnCanceled();

    Action left, right, popupCanceled;
};

}  // namespace app
