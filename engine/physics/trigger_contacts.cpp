#include "engine/physics/trigger_contacts.h"

#include <algorithm>

#include "engine/physics/collider_index.h"
#include "engine/time/log.h"

namespace engine {
namespace {

using Notice = void (Component::*)(Collider&);

struct Contact {
    Collider* trigger;  // null once either of them is destroyed
    Collider* other;
    bool isTold = false;

    std::pair<uint64_t, uint64_t> Order() const {
        return {ColliderIndex::Age(*trigger), ColliderIndex::Age(*other)};
    }
};

std::vector<Contact> contacts;  // in their order
std::vector<Contact> ended, current;
uint64_t seenVersion = 0;

// Those who listen; one list for all, since a handler may cause further notices.
std::vector<Ref<Component>> listeners;

void Tell(Collider& trigger, Collider& other, Notice notice) {
    const size_t begin = listeners.size();
    for (const auto& component : trigger.Owner().Components()) listeners.emplace_back(*component);
    for (size_t i = begin, end = listeners.size(); i < end; ++i) {
        // After the leaving, which an earlier listener may have caused, there is nothing to stay.
        if (notice != &Component::OnTriggerLeave && (trigger.IsDestroyed() || other.IsDestroyed())) break;
        Component* listener = listeners[i].Get();
        if (listener && listener->IsActive()) Guarded("Trigger", [&] { (listener->*notice)(other); });
    }
    listeners.resize(begin);
}

void FindContacts(const ColliderTree& tree) {
    current.clear();
    tree.ForEach([&](Collider& trigger) {
        if (!trigger.IsTrigger()) return;
        tree.Within(ColliderIndex::BoundsOf(trigger), trigger.Noticed(), [&](Collider& other) {
            if (&other.Owner() != &trigger.Owner() && trigger.Overlaps(other))
                current.push_back({&trigger, &other});
        });
    });
    std::sort(current.begin(), current.end(),
              [](const Contact& a, const Contact& b) { return a.Order() < b.Order(); });
}

// What was in contact and is no longer goes to the list of the ended ones.
void Compare() {
    ended.clear();
    auto now = current.begin();
    for (const Contact& before : contacts) {
        while (now != current.end() && now->Order() < before.Order()) ++now;
        if (now != current.end() && now->Order() == before.Order()) {
            now->isTold = before.isTold;
        } else if (before.isTold) {
            ended.push_back(before);
        }
    }
    std::swap(contacts, current);
}

}  // namespace

void TriggerContacts::Step() {
    std::erase_if(contacts, [](const Contact& one) { return !one.trigger; });
    const ColliderTree& tree = ColliderIndex::Current();
    if (seenVersion != ColliderIndex::Version()) {
        seenVersion = ColliderIndex::Version();
        FindContacts(tree);
        Compare();
        for (size_t i = 0; i < ended.size(); ++i) {
            const Contact contact = std::exchange(ended[i], {nullptr, nullptr});
            if (contact.trigger) Tell(*contact.trigger, *contact.other, &Component::OnTriggerLeave);
        }
    }
    // By index, and with another look each time: handlers destroy and disable what is still to be told of.
    for (size_t i = 0; i < contacts.size(); ++i) {
        const Contact contact = contacts[i];
        if (!contact.trigger || !contact.trigger->IsActive() || !contact.other->IsActive()) continue;
        contacts[i].isTold = true;
        Tell(*contact.trigger, *contact.other,
             contact.isTold ? &Component::OnTriggerStay : &Component::OnTriggerEnter);
    }
}

void TriggerContacts::End(Collider& collider) {
    for (auto* list : {&ended, &contacts}) {
        for (size_t i = 0; i < list->size(); ++i) {
            Contact& contact = (*list)[i];
            if (!contact.trigger || (contact.trigger != &collider && contact.other != &collider)) continue;
            const Contact last = std::exchange(contact, {nullptr, nullptr});
            if (last.other == &collider && last.isTold)
                Tell(*last.trigger, collider, &Component::OnTriggerLeave);
        }
    }
}

}  // namespace engine
