// Scene-wide single instances: found in the scene, or made on first use.
#pragma once

#include "engine/object/scene.h"
#include "engine/time/log.h"

namespace engine {

// class JobManager : public Singleton<JobManager> { … };   JobManager::Instance()->Undo();
template <class T>
class Singleton : public Component {
public:
    // Nobody once any instance has been destroyed or the application quits: using it then throws.
    static Ref<T> Instance() {
        if (IsGone()) {
            Log::Warning("[Singleton] Instance '" + ComponentClass::Of<T>().name +
                         "' already destroyed. Returning null.");
            return nullptr;
        }
        if (!instance) Scene::Create(ComponentClass::Of<T>().name + " (Singleton)").template Add<T>();
        return static_cast<T*>(instance.Get());
    }
    static bool Exists() { return !IsGone() && instance; }

    // Its own hooks may already ask for it.
    Singleton() { Appear(); }
    Singleton(const Singleton& original) : Component(original) { Appear(); }
    ~Singleton() override { goneIn = Scene::Number(); }

private:
    static bool IsGone() {
        const bool destroyed = instance.Id() != ObjectId{} && !instance && foundIn == Scene::Number();
        return destroyed || goneIn == Scene::Number() || Scene::IsQuitting();
    }

    void Appear() {
        if (instance || IsGone()) return;
        instance = this;
        foundIn = Scene::Number();
    }

    static inline Ref<Singleton> instance;
    static inline uint64_t foundIn = 0, goneIn = 0;  // numbers of scenes; 0 is none
};

}  // namespace engine
