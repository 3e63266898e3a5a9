// What earlier runs have left: addresses that have expired, and files that belong to no record.
#pragma once

#include "cloud/service.h"

namespace cloud {

void ClearLeftovers(Service& service);

}  // namespace cloud
