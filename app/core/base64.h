// Binary data as text.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/host.h"

namespace app {

std::string ToBase64(const engine::Bytes& data);
// Nothing for a text with other characters or of an impossible length.
std::optional<engine::Bytes> FromBase64(std::string_view text);

}  // namespace app
