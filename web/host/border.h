// What crosses between the page and the program besides numbers: bytes that the page hands over.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/host.h"

namespace web {

// The page makes them with NewBytes() and fills them; whoever gets their address here owns them from then on.
using Handed = std::unique_ptr<engine::Bytes>;

inline std::string Text(engine::Bytes* handed) {
    const Handed bytes(handed);
    return {bytes->begin(), bytes->end()};
}

inline std::optional<engine::Bytes> OptionalBytes(engine::Bytes* handed) {
    const Handed bytes(handed);
    if (!bytes) return {};
    return std::move(*bytes);
}

inline std::optional<std::string> OptionalText(engine::Bytes* handed) {
    if (!handed) return {};
    return Text(handed);
}

}  // namespace web
