// How the event hubs declare their events, one line each.
#pragma once

#include "engine/time/event.h"

// The hubs are the namespaces UIEvents, SceneEvents and NetworkEvents; each topic has a header beside its
// owner. HUB_EVENT(PopupKill, (PopupType type)) declares OnPopupKill, which listeners join and leave, and
// Trigger_PopupKill(type), which calls them:
//     UIEvents::OnPopupKill.Add(this, &Opener::PopupClosed);
//     UIEvents::Trigger_PopupKill(PopupType::ALERT);
//
// Some have listeners and nobody here who raises them, and a few are raised for nobody. The other side may be
// code outside this repository, such as a shop's own additions: they stay.
#define HUB_EVENT(name, payload) HUB_EVENT_NAMED(On##name, Trigger_##name, payload)

// For the few whose two names don't follow that rule.
#define HUB_EVENT_NAMED(event, trigger, payload) \
    inline HubEvent<void payload> event;         \
    inline auto& trigger = event

namespace app {

template <class Payload>
class HubEvent;
template <class... Args>
class HubEvent<void(Args...)> : public engine::Event<Args...> {
public:
    void operator()(Args... args) { this->Raise(args...); }
};

}  // namespace app
