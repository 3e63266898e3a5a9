// Who looks at a home from outside looks into it, as on the screen.
#pragma once

#include <set>

#include "cloud/rendering/order.h"

namespace cloud::rendering {

struct OpenHome {
    // By the description's root, whose first child is the camera.
    explicit OpenHome(const Json& root);

    bool isSeenFromOutside = false;
    // What is left out then: ceilings, and the walls that stand before all others with what hangs on them.
    std::set<const Json*> inTheWay;
};

}  // namespace cloud::rendering
