// Tells something that people have to know before they go on.
#pragma once

#include <functional>

#include "app/ui/popups/popup.h"

namespace app {

// Arguments after title and message: the button's label; the second button's label, or an action that takes
// the place of the answer.
class PopupAlert : public Popup {
public:
    void Build() override;
    void Populate(const Options& args) override;
    void PopupOK() override;
    void PopupCancel() override;
    engine::Button* WayOut() const override;

private:
    std::function<void()> customAction;
};

}  // namespace app
