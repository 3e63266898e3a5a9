// Texts for the device's clipboard.
#pragma once

#include <string>

namespace app::Utils {

// Says so in a hint, and offers to share the text on a phone or tablet.
void CopyToClipboard(const std::string& textToCopy);

}  // namespace app::Utils
