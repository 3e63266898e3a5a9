// A field for a length. Its unit stands beside the number, unless people type their own.
#pragma once

#include <string>

#include "app/core/texts/length.h"
#include "engine/ui/build.h"

namespace app {

engine::InputField& LengthField(engine::SceneObject& parent, const std::string& name, LengthUnit unit);

}  // namespace app
