#pragma once

#include <string>
#include <string_view>

namespace cloud {

// Quickly rather than as small as can be.
std::string Gzip(std::string_view plain);

}  // namespace cloud
