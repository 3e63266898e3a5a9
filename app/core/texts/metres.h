#pragma once

#include <string>

#include "engine/io/culture.h"

namespace app {

// "4,00 m": how people read a length wherever one is shown.
inline std::string InMetres(float length) {
    return engine::WriteNumber(length, "0.00", engine::Host::Current().device.UserCulture()) + " m";
}

}  // namespace app
