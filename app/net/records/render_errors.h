// What the render service says of a picture that has failed, where people are told more about it. Stored
// records of renders keep these words.
#pragma once

namespace app {

inline constexpr const char* HOME_NOT_ARRIVED = "The home hasn't arrived";

}  // namespace app
