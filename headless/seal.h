// Encryption of what must not be read in clear: AES-256-GCM, which also notices every change.
#pragma once

#include <optional>

#include "engine/host.h"

namespace headless {

engine::Bytes NewKey();
engine::Bytes Seal(const engine::Bytes& plain, const engine::Bytes& key);
std::optional<engine::Bytes> Unseal(const engine::Bytes& sealed, const engine::Bytes& key);

}  // namespace headless
