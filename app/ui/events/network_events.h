// The hub for what comes over the network: loading progress, refreshed catalogue lists and the sign-in. Works
// like UIEvents.
#pragma once

#include <string>

#include "app/core/hub_event.h"
#include "app/ui/events/object_type.h"

namespace app {

// The processes that report their end over the hub.
enum class NetProcess {
    LOGIN = 0,
    REGISTER = 1,
    GET_ASSETS = 2,
    GET_MATERIALS = 3,
    SAVE_PROJECT = 4,
    LOAD_PROJECT = 5,
    TEXTURE_LOAD = 6,
};

namespace NetworkEvents {

// --- The loading overlay counts tasks ---
HUB_EVENT(LoadAddTask, ());                 // one more to wait for
HUB_EVENT(LoadUpdateTasks, ());             // one of them has ended, well or not
HUB_EVENT(LoadProgress, (float progress));  // of the present task; above 1 it stands for several
HUB_EVENT(LoadComplete, ());                // nothing is left to wait for

// --- The catalogue ---
// The current list of that kind has changed.
HUB_EVENT_NAMED(OnObjectsLoaded, Trigger_ObjectLoaded, (ObjectType type));
// All records of that kind have come anew, and are the current list. Whoever shows some of them asks again.
HUB_EVENT(RecordsRenewed, (ObjectType type));

// --- The sign-in ---
HUB_EVENT(SignIn, (const std::string& email, const std::string& password));  // somebody wants to
HUB_EVENT(DropError, (const std::string& message));                          // it failed; a text for the user
HUB_EVENT(NetProcessFinish, (NetProcess process));

}  // namespace NetworkEvents

}  // namespace app
