// What gives a scene object its behaviour. Derive from it and override the moments you need:
// constructed → OnCreated → OnEnabled → (the maker's own steps) → OnStart → OnFrame … → OnDisabled →
// OnDestroyed.
#pragma once

#include <string>
#include <typeinfo>

#include "engine/object/object.h"
#include "engine/time/routine.h"

namespace engine {

class Collider;
class SceneObject;
class Transform;
struct ComponentClass;

class Component : public Object {
public:
    // A copy starts its own life; only what the class itself declares is taken over.
    Component() = default;
    Component(const Component& original) : Object(original), enabled(original.enabled) {}

    virtual void OnCreated() {}      // once, when its object is first active; others can already find it
    virtual void OnEnabled() {}      // each time it becomes enabled on an active object
    virtual void OnStart() {}        // once, before its first frame
    virtual void OnFrame() {}        // every frame
    virtual void OnPhysicsStep() {}  // every fixed step of 0.02 s
    virtual void OnAfterFrame() {}   // every frame, after all routines
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}   // also when it never was created, since its object stayed inactive
    virtual void OnMoved() {}       // its activity, layer or pose in the world is not the one it last read
    virtual void OnRearranged() {}  // its object has another parent or another place among its siblings
    virtual void OnPaused(bool) {}
    virtual void OnQuitting() {}  // reaches every component before any is destroyed
    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerStay(Collider&) {}
    virtual void OnTriggerLeave(Collider&) {}

    // The object it belongs to.
    SceneObject& Owner() const { return *owner; }
    Transform& Pose() const;
    template <class T>
    T* Get() const;  // a component of the same object, or null

    bool IsEnabled() const { return enabled; }
    bool IsActive() const;  // enabled, on an object that is active in the scene
    void SetEnabled(bool enable);

    // Refused without error while the object is inactive. Routines end with the component's object,
    // when that is deactivated, by their handle or all at once.
    RoutineHandle StartRoutine(Routine routine);
    RoutineHandle StartRoutine(std::function<Routine()> routine);
    void StopAllRoutines() { Routines::StopAllOf(Id()); }

    // The name of its class, with namespaces.
    const std::string& ClassName() const;

private:
    friend class Scene;
    friend class SceneObject;
    friend class Transform;

    SceneObject* owner = nullptr;
    const ComponentClass* type = nullptr;
    bool enabled = true;
    bool created = false;
    bool running = false;  // between OnEnabled and OnDisabled
    bool started = false;
    bool ending = false;
};

// What the scene knows of a component's class: its name, how to copy it and which moments it wants.
struct ComponentClass {
    std::string name;
    std::unique_ptr<Component> (*make)() = nullptr;  // null for classes that need arguments
    std::unique_ptr<Component> (*copy)(const Component&) = nullptr;
    bool wantsFrame = false, wantsStep = false, wantsAfterFrame = false, wantsMoves = false,
         wantsPauses = false;

    template <class T>
    static const ComponentClass& Of();
    // Classes become known by name when they are first used or when they are registered.
    template <class T>
    static void Register() {
        Of<T>();
    }
    static const ComponentClass* Find(const std::string& name);

private:
    static const ComponentClass& Add(const std::type_info& type, ComponentClass description);
};

template <class T>
const ComponentClass& ComponentClass::Of() {
    static const ComponentClass& known = [&]() -> const ComponentClass& {
        ComponentClass description;
        if constexpr (std::is_default_constructible_v<T>) {
            description.make = [] { return std::unique_ptr<Component>(std::make_unique<T>()); };
        }
        description.copy = [](const Component& original) -> std::unique_ptr<Component> {
            if constexpr (std::is_copy_constructible_v<T>) {
                return std::make_unique<T>(static_cast<const T&>(original));
            } else {
                throw std::logic_error(original.ClassName() + " can't be copied");
            }
        };
        // An override makes the member's type name the class that declares it.
        description.wantsFrame = !std::is_same_v<decltype(&T::OnFrame), void (Component::*)()>;
        description.wantsStep = !std::is_same_v<decltype(&T::OnPhysicsStep), void (Component::*)()>;
        description.wantsAfterFrame = !std::is_same_v<decltype(&T::OnAfterFrame), void (Component::*)()>;
        description.wantsMoves = !std::is_same_v<decltype(&T::OnMoved), void (Component::*)()>;
        description.wantsPauses = !std::is_same_v<decltype(&T::OnPaused), void (Component::*)(bool)>;
        return Add(typeid(T), std::move(description));
    }();
    return known;
}

}  // namespace engine
