// Reads model files.
#pragma once

#include "engine/graphics/mesh.h"
#include "engine/host.h"

namespace app {

// The shape that a Wavefront OBJ file describes. Its parts are the file's materials, in the order in which
// they are first used. Null for a file without a single triangle, or with a corner at infinity.
engine::Shared<engine::Mesh> ReadModel(const engine::Bytes& objFile);

}  // namespace app
