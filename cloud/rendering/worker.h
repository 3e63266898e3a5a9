// Carries out the order in a folder: from the description of a home to the picture of it.
#pragma once

#include <functional>

#include "cloud/rendering/exposure.h"

namespace cloud::rendering {

// Says how far it is, a line at a time: "progress SHARE SECONDS_LEFT" and "note TEXT".
using Say = std::function<void(const std::string& line)>;

// Throws when there will be no picture.
void CarryOut(const std::filesystem::path& folder, Shop& shop, const Say& say);

}  // namespace cloud::rendering
