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
        if (!instance) instance = Scene::Find<T>();
        if (!instance) {
            // Set before the made instance's hooks run: they may already ask for it.
            SceneObject& host = Scene::Create(ComponentClass::Of<T>().name + " (Singleton)");
            Ref<T> made = host.Add<T>();
            instance = made;
        }
        foundIn = Scene::Number();
        return instance;
    }
    static bool Exists() { return !IsGone() && (instance || Scene::Find<T>()); }

    Singleton() = default;
    Singleton(const Singleton&) = default;
    ~Singleton() override { goneIn = Scene::Number(); }

private:
    static bool IsGone() {
        const bool destroyed = instance.Id() != ObjectId{} && !instance && foundIn == Scene::Number();
        return destroyed || goneIn == Scene::Number() || Scene::IsQuitting();
    }

    static inline Ref<T> instance;
    static inline uint64_t foundIn = 0, goneIn = 0;  // numbers of scenes; 0 is none
};

}  // namespace engine
