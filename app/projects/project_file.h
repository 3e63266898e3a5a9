// Project files: a whole project in the binary form that is stored in the cloud and shared between people.
#pragma once

#include <memory>
#include <span>

#include "app/home/records/records_fwd.h"
#include "engine/host.h"
#include "engine/io/result.h"

namespace app {

engine::Bytes WriteProjectFile(const std::shared_ptr<SceneEntityData>& project);

// Also opens files of older versions. Damaged objects are left out and counted. Rooms whose outline is
// damaged are put aside; their furniture stands outside. Fails when nothing can be read.
engine::Result<std::shared_ptr<SceneEntityData>> ReadProjectFile(std::span<const uint8_t> file);

}  // namespace app
