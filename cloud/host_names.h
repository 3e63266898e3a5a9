// Whether a request asks for this service. A foreign web page can give this computer a name of its own; its
// requests would then count as this service's own.
#pragma once

#include <string>

#include "cloud/server.h"

namespace cloud {

bool IsServedUnder(const Options& options, const std::string& host);  // as the header "Host" says it

}  // namespace cloud
