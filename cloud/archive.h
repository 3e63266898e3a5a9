// Several files in one: a tar archive, packed with gzip.
#pragma once

#include <string>
#include <utility>
#include <vector>

namespace cloud {

// Names and contents; a name has at most 100 letters.
std::string WriteArchive(const std::vector<std::pair<std::string, std::string>>& files);

}  // namespace cloud
