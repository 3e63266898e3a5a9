// Shows a code, or an address, to copy.
#pragma once

#include "app/ui/popups/popup.h"

namespace app {

// Arguments after title and message: two labels that this popup has no use for, then the code.
class PopupSharedCode : public Popup {
public:
    engine::Ref<engine::InputField> code;

    void Build() override;
    void Populate(const Options& args) override;
    void PopupOK() override;  // copies; the popup stays
    void PopupClose() override;
};

}  // namespace app
