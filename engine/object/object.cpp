#include "engine/object/object.h"

namespace engine {
namespace {

struct Slot {
    Object* object = nullptr;
    uint32_t generation = 1;
};

// Slot 0 is nobody's. Never torn down: objects of static life still ask for it at exit.
std::vector<Slot>& Slots() {
    static auto& slots = *new std::vector<Slot>(1);
    return slots;
}

std::vector<uint32_t>& FreeSlots() {
    static auto& free = *new std::vector<uint32_t>;
    return free;
}

ObjectId TakeSlot() {
    if (FreeSlots().empty()) {
        Slots().emplace_back();
        return {static_cast<uint32_t>(Slots().size() - 1), 1};
    }
    const uint32_t slot = FreeSlots().back();
    FreeSlots().pop_back();
    return {slot, Slots()[slot].generation};
}

void GiveBack(ObjectId id) {
    Slot& slot = Slots()[id.slot];
    if (slot.generation != id.generation) return;
    slot.object = nullptr;
    // A slot whose generations are used up is retired: an old reference must never come to life again.
    if (++slot.generation != 0) FreeSlots().push_back(id.slot);
}

}  // namespace

Object::Object() : id(TakeSlot()) {
    Slots()[id.slot].object = this;
}

Object::Object(const Object& original) : id(CopyScope::Translate(original.id)) {
    if (id == original.id) id = TakeSlot();
    Slots()[id.slot].object = this;
}

Object::~Object() {
    Forget();
}

Object* Object::Find(ObjectId id) {
    const Slot& slot = Slots()[id.slot];
    return slot.generation == id.generation ? slot.object : nullptr;
}

void Object::Forget() {
    GiveBack(id);
}

CopyScope::~CopyScope() {
    current = outer;
    // What was reserved for a copy that never came to be is free again.
    for (const auto& [original, id] : standIns) {
        if (!Object::Find(id)) GiveBack(id);
    }
}

void CopyScope::Reserve(const Object& original) {
    standIns.emplace(original.Id().Key(), TakeSlot());
}

ObjectId CopyScope::StandIn(ObjectId id) const {
    const auto found = standIns.find(id.Key());
    return found == standIns.end() ? id : found->second;
}

}  // namespace engine
