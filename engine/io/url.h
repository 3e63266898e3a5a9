// Foreign texts in addresses.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// With everything but letters, digits and "-_.~" as "%" and two digits, so that it stays one part of an
// address.
std::string UrlEncoded(std::string_view text);

}  // namespace engine
