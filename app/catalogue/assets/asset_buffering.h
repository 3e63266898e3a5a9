// What the four pools of loaded assets have in common: slots by key, each with a flag that tells whether the
// open project uses it, and a release of those that it doesn't.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "app/catalogue/assets/entity_size.h"
#include "app/core/service.h"
#include "engine/graphics/asset.h"
#include "engine/time/clock.h"
#include "engine/time/promise.h"
#include "engine/time/routine.h"

namespace app {

// A pooled material, texture or sprite. It is in use from the beginning and whenever somebody takes it.
template <class T>
class AssetSlot {
public:
    explicit AssetSlot(engine::Shared<T> one) : asset(std::move(one)) {}

    void MarkAsUsed() { _isUsed = true; }
    void MarkAsUnused() { _isUsed = false; }
    bool IsUsed() const { return _isUsed; }
    bool IsGone() const { return !asset; }
    void Clear() { asset = nullptr; }  // whoever shows it keeps it alive

protected:
    engine::Shared<T> Take() {
        MarkAsUsed();
        return asset;
    }

private:
    engine::Shared<T> asset;
    bool _isUsed = true;
};

template <class Slot>
class AssetBuffering {
public:
    static constexpr int OBJ_REMOVAL_THRESHOLD = 100;

    void MarkSlotAsUsed(const std::string& key) {
        if (const auto slot = FindSlot(key)) slot->MarkAsUsed();
    }
    void ResetUseState() {
        for (const auto& [key, slot] : slots) slot->MarkAsUnused();
    }

    // Lets go of what is not in use: all of it in this call, or else one asset every other frame and at most
    // OBJ_REMOVAL_THRESHOLD of them. Resolves when it stops.
    engine::Promise<> ClearUnusedBufferSlots(bool releaseAll) {
        engine::Promise<> released;
        engine::Routines::Start(Release(releaseAll, released));
        return released;
    }

    void ForgetAll() { slots.clear(); }  // whoever shows something of it keeps that alive

protected:
    static std::string KeyOf(const std::string& id, EntitySize size) { return id + "_" + NameOf(size); }

    // What a key already has stays.
    void Add(const std::string& key, Slot slot) {
        if (!FindSlot(key)) slots[key] = std::make_shared<Slot>(std::move(slot));
    }
    std::shared_ptr<Slot> FindSlot(const std::string& key) const {
        const auto found = slots.find(key);
        return found == slots.end() || found->second->IsGone() ? nullptr : found->second;
    }

private:
    engine::Routine Release(bool releaseAll, engine::Promise<> released) {
        std::vector<std::pair<std::string, std::shared_ptr<Slot>>> unused;
        for (const auto& one : slots) {
            if (!one.second->IsUsed()) unused.push_back(one);
        }
        int removed = 0;
        for (const auto& [key, slot] : unused) {
            if (!releaseAll) {
                if (removed == OBJ_REMOVAL_THRESHOLD) break;
                co_await engine::Until([] { return engine::Frame::Count() % 2 == 1; });
            }
            // While this waited, somebody may have taken it into use, or another release may have come by.
            const auto present = slots.find(key);
            if (slot->IsUsed() || present == slots.end() || present->second != slot) continue;
            slots.erase(present);
            slot->Clear();
            ++removed;
        }
        released.Resolve();
    }

    std::map<std::string, std::shared_ptr<Slot>> slots;
};

}  // namespace app
