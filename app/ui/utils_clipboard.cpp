/*
 * Copies a text and tells with a hint whether it worked; on handheld devices CopyToClipboard also
 * offers to share it, without waiting for the copy's result.
 */
#include "app/ui/utils_clipboard.h"

#include "app/ui/hint_popup_controller.h"
#include "engine/clipboard.h"

namespace app {

void Utils::Copy(const std::string& text, const std::string& doneKey, const std::string& failedKey) {
    constexpr float READING_TIME = 4;  // seconds
    // The keys are captured by value, so the answer can come after the caller's strings are gone.
    engine::Clipboard::Current().Copy(text, [doneKey, failedKey](bool isDone) {
        HintPopupController& hints = *HintPopupController::Instance();
        isDone ? hints.SetHintPopupLocationTextForALimitedTime(doneKey, 0)
               : hints.Refuse(failedKey, READING_TIME);
    });
}

void Utils::CopyToClipboard(const std::string& textToCopy) {
    engine::Device& device = engine::Host::Current().device;
    Copy(textToCopy, "HINT_08", "HINT_39");
    if (device.IsHandheld()) {
        device.Share({.subject = "Share Project Id", .text = textToCopy, .address = {}, .file = {}},
                     [](bool) {});
    }
}

}  // namespace app
