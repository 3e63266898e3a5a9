// Texts for the device's clipboard.
#pragma once

#include <string>

namespace app::Utils {

// The keys are those of the hints that tell how it went.
void Copy(const std::string& text, const std::string& doneKey, const std::string& failedKey);

// The same with the usual hints, and offers to share the text on a phone or tablet.
void CopyToClipboard(const std::string& textToCopy);

}  // namespace app::Utils
