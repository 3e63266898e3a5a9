#include "app/ui/utils_clipboard.h"

#include "app/ui/hint_popup_controller.h"

namespace app {

void Utils::CopyToClipboard(const std::string& textToCopy) {
    engine::Device& device = engine::Host::Current().device;
    device.CopyText(textToCopy);
    if (device.IsHandheld()) {
        device.Share({.subject = "Share Project Id", .text = textToCopy, .address = {}, .file = {}},
                     [](bool) {});
    }
    HintPopupController::Instance()->SetHintPopupLocationTextForALimitedTime("HINT_08", 0);
}

}  // namespace app
