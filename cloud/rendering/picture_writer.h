// Picture files. Each is written aside and renamed, so that whoever finds one finds all of it.
#pragma once

#include <filesystem>
#include <vector>

#include "engine/math/vector.h"

namespace cloud::rendering {

// Shares of a screen's light, rows from the top. The name's ending says what file it becomes: .jpg, or .exr,
// which keeps more shades than a screen shows.
void WritePicture(const std::filesystem::path& file, int width, int height,
                  const std::vector<engine::Vector3>& colors);

}  // namespace cloud::rendering
