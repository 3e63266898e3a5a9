// Notices with any number of listeners, called at once and in the order in which they joined.
#pragma once

#include <algorithm>
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/object/object.h"

namespace engine {

// A listener is an owner with one of its operations:
//     onSaved.Add(this, &Panel::Refresh);   onSaved.Remove(this, &Panel::Refresh);
// Adding it twice calls it twice; removing takes the latest; a destroyed owner is no listener any more.
// A raise goes over the list as it stood at its beginning, whatever the listeners then do to it.
template <class... Args>
class Event {
public:
    Event() = default;
    // Listeners belong to the original: a copied component lets its own join when it is created.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    template <class Owner, class Class>
    void Add(Owner* owner, void (Class::*operation)(Args...)) {
        Change().push_back(Listener(static_cast<Class*>(owner), operation));
    }
    template <class Owner, class Class>
    void Remove(Owner* owner, void (Class::*operation)(Args...)) {
        if (!listeners) return;
        const Listener wanted(static_cast<Class*>(owner), operation);
        for (size_t i = listeners->size(); i-- > 0;) {
            if (!(*listeners)[i].IsSame(wanted)) continue;
            auto& list = Change();
            list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
            return;
        }
    }

    // A function on behalf of an owner, for as long as the owner lives or until RemoveAll(owner).
    template <class Owner>
    void Add(Owner* owner, std::function<void(Args...)> function) {
        Change().push_back(Listener(owner, std::move(function)));
    }
    template <class Owner>
    void RemoveAll(Owner* owner) {
        if (!listeners) return;
        std::erase_if(Change(), [owner](const Listener& one) { return one.owner == Address(owner); });
    }

    void Clear() { listeners.reset(); }
    bool HasListeners() const {
        return listeners && std::any_of(listeners->begin(), listeners->end(),
                                        [](const Listener& one) { return one.IsAlive(); });
    }

    void Raise(Args... args) {
        if (!listeners) return;
        ForgetTheGone();
        const auto present = listeners;  // keeps this list while listeners change the event
        for (const Listener& one : *present) one.Call(args...);
    }

private:
    // Owners are told apart by where they begin in memory, whichever of their bases was named.
    template <class Owner>
    static const void* Address(Owner* owner) {
        if constexpr (std::is_polymorphic_v<Owner>) {
            return dynamic_cast<const void*>(owner);
        } else {
            return owner;
        }
    }

    struct Listener {
        template <class Class>
        Listener(Class* object, void (Class::*method)(Args...)) : Listener(object) {
            static_assert(sizeof(method) <= sizeof(operation));
            std::memcpy(operation.data(), &method, sizeof(method));
            target = object;
            call = [](const Listener& self, Args... args) {
                void (Class::*member)(Args...) = nullptr;
                std::memcpy(&member, self.operation.data(), sizeof(member));
                (static_cast<Class*>(self.target)->*member)(args...);
            };
        }
        template <class Owner>
        Listener(Owner* object, std::function<void(Args...)> callback) : Listener(object) {
            function = std::make_shared<std::function<void(Args...)>>(std::move(callback));
            call = [](const Listener& self, Args... args) { (*self.function)(args...); };
        }

        bool IsAlive() const { return id == ObjectId{} || Object::Find(id); }
        bool IsSame(const Listener& other) const {
            return owner == other.owner && !function && !other.function && operation == other.operation;
        }
        void Call(Args... args) const { call(*this, args...); }

        const void* owner = nullptr;
        void* target = nullptr;
        ObjectId id;  // nobody's when the owner is a service that outlives all
        std::array<std::byte, 16> operation{};
        std::shared_ptr<std::function<void(Args...)>> function;
        void (*call)(const Listener&, Args...) = nullptr;

    private:
        template <class Owner>
        explicit Listener(Owner* object) : owner(Address(object)) {
            if constexpr (std::is_base_of_v<Object, Owner>) {
                id = object->Object::Id();
            } else if constexpr (std::is_polymorphic_v<Owner>) {
                if (auto* known = dynamic_cast<const Object*>(object)) id = known->Id();
            }
        }
    };

    // The list to change: a fresh one while a raise still walks over the old.
    std::vector<Listener>& Change() {
        if (!listeners) {
            listeners = std::make_shared<std::vector<Listener>>();
        } else if (listeners.use_count() > 1) {
            listeners = std::make_shared<std::vector<Listener>>(*listeners);
        }
        return *listeners;
    }

    void ForgetTheGone() {
        for (const Listener& one : *listeners) {
            if (one.IsAlive()) continue;
            std::erase_if(Change(), [](const Listener& other) { return !other.IsAlive(); });
            return;
        }
    }

    std::shared_ptr<std::vector<Listener>> listeners;
};

}  // namespace engine
