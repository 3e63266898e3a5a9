// Notices of the editor as a whole.
#pragma once

#include "engine/time/event.h"

namespace app {

struct BrokerEventManager {
    engine::Event<> editorModeOnEvent;  // a project has been started or opened
    engine::Event<> wallBuildModeEndEvent;
    engine::Event<> preventDestroyEvent;  // entities are about to go: what is shared must leave them now
};

}  // namespace app
