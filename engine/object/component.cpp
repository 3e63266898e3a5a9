/*
 * Switches components on and off, starts their routines and keeps the registry of component
 * classes. SetEnabled turns to Scene::Wake or Scene::Sleep only for a component already created on
 * an active object; otherwise it just sets the flag, which Wake reads later. ComponentClass::Add
 * files each class under its readable name, by which Find looks it up.
 */
#include "engine/object/component.h"

#include <cxxabi.h>

#include <cstdlib>
#include <map>

#include "engine/object/scene.h"

namespace engine {
namespace {

std::map<std::string, ComponentClass>& Classes() {
    static std::map<std::string, ComponentClass> classes;
    return classes;
}

}  // namespace

Transform& Component::Pose() const {
    return owner->pose;
}

bool Component::IsActive() const {
    return enabled && owner && owner->IsActive();
}

void Component::SetEnabled(bool enable) {
    if (enabled == enable) return;
    enabled = enable;
    if (!owner || !owner->IsActive() || !created) return;
    if (enable) {
        Scene::Wake({Ref<Component>(*this)});
    } else {
        Scene::Sleep(*this);
    }
}

RoutineHandle Component::StartRoutine(Routine routine) {
    return owner->IsActive() ? Routines::Start(std::move(routine), Id()) : RoutineHandle{};
}

RoutineHandle Component::StartRoutine(std::function<Routine()> routine) {
    return owner->IsActive() ? Routines::Start(std::move(routine), Id()) : RoutineHandle{};
}

const std::string& Component::ClassName() const {
    return type->name;
}

const ComponentClass* ComponentClass::Find(const std::string& name) {
    const auto found = Classes().find(name);
    return found == Classes().end() ? nullptr : &found->second;
}

// Map nodes stay where they are, so the returned reference outlasts later additions; adding the
// same name again overwrites the entry in place.
const ComponentClass& ComponentClass::Add(const std::type_info& type, ComponentClass description) {
    int status = 0;
    char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    description.name = status == 0 ? readable : type.name();
    // The buffer comes from malloc; after a failure it is null, which free ignores.
    std::free(readable);
    return Classes().insert_or_assign(description.name, description).first->second;
}

}  // namespace engine
