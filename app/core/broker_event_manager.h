// Notices of the editor as a whole.
#pragma once

#include "engine/time/event.h"

namespace app {

struct BrokerEventManager {
    static inline engine::Event<> editorModeOnEvent;    // a project has been started or opened
    static inline engine::Event<> preventDestroyEvent;  // entities are about to go: what is shared must
                                                        // leave them now
};

}  // namespace app
