// The kinds of tile that a catalogue list highlights one of.
#pragma once

namespace app {

enum class Object_Type { OBJECT, CONSTRUCTIVE, MATERIAL, HDRI };

}  // namespace app
