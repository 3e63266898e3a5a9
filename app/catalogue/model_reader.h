// Makes a scene object of a model file.
#pragma once

#include "engine/host.h"
#include "engine/object/scene_object.h"

namespace app {

// Draws and collides with the shape that a Wavefront OBJ file describes. Its parts are the file's materials,
// in the order in which they are first used. Null for a file without a single triangle.
engine::SceneObject* ReadModel(const engine::Bytes& objFile, const std::string& name);

}  // namespace app
