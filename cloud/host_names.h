// Under which names and addresses people reach this service.
#pragma once

#include <string>

#include "cloud/server.h"

namespace cloud {

// Whether a request asks for this service; `host` is its header of this name. A foreign web page can give
// this computer a name of its own; its requests would then count as this service's own.
bool IsServedUnder(const Options& options, const std::string& host);

// Whether others than those at this computer can connect. What has a name may be behind a proxy.
bool IsOpenToOthers(const Options& options);

// For links that somebody else gets than who asks for them: the header "Host" counts only when it says one of
// the names that the service was given.
std::string AddressForMails(const Options& options, const std::string& host, const std::string& receiver);

}  // namespace cloud
