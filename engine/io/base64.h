// Bytes as text, for pictures within documents and addresses.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/host.h"

namespace engine {

std::string ToBase64(std::span<const uint8_t> bytes);
// Nothing for a text that isn't Base64; the closing "=" may be missing.
std::optional<Bytes> FromBase64(std::string_view text);

}  // namespace engine
