// Which file holds the shape of a catalogue object.
#pragma once

#include <memory>

#include "engine/io/record.h"

namespace app {

struct Model3dJSon {
    engine::OptionalText _id;  // what objects name as their model3D_id
    engine::OptionalText low;  // id of a Wavefront OBJ file

    ZELMORA_RECORD(Model3dJSon, _id, low)
};

struct Model3dFilesFromJSon {
    std::vector<std::shared_ptr<Model3dJSon>> model3dsInfo;

    ZELMORA_RECORD(Model3dFilesFromJSon, model3dsInfo)
};

}  // namespace app
