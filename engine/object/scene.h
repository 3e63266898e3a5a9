// All scene objects: making, copying, finding and destroying them, and their part of every frame.
#pragma once

#include <functional>

#include "engine/object/scene_object.h"

namespace engine {

class Scene {
public:
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    // A component on an object of its own, named after its class unless told otherwise.
    template <class T>
    static T& Make(std::string name = {}, SceneObject* parent = nullptr) {
        return Create(name.empty() ? ComponentClass::Of<T>().name : std::move(name), parent)
            .template Add<T>();
    }

    // Copies an object with all below it. References among them point at the copies; every constructor has
    // run before the first OnCreated, and every OnCreated before this returns. The local pose is kept.
    static SceneObject& Copy(const SceneObject& original, SceneObject* parent = nullptr);

    // Takes effect at the end of the frame; until then the object is found as before.
    static void Destroy(Object* object);
    // The hooks run in this call and every reference reads as absent from then on.
    static void DestroyNow(Object* object);

    static const std::vector<SceneObject*>& Roots();
    static SceneObject* Find(std::string_view path);  // by name or path, active ones only
    template <class T>
    static T* Find(Inactive inactive = Inactive::Skip) {
        for (SceneObject* root : Roots()) {
            if (T* found = root->GetBelow<T>(inactive)) return found;
        }
        return nullptr;
    }
    template <class T>
    static std::vector<T*> FindAll(Inactive inactive = Inactive::Skip) {
        std::vector<T*> found;
        for (SceneObject* root : Roots()) {
            const auto below = root->GetAllBelow<T>(inactive);
            found.insert(found.end(), below.begin(), below.end());
        }
        return found;
    }

    // --- For the frame, in its order ---
    static void RunPhysicsStepHooks();
    static void RunStartHooks();
    static void RunFrameHooks();
    static void RunAfterFrameHooks();
    static void RunDestruction();
    static void Pause(bool paused);

    // Quitting is told to everybody before anything is destroyed.
    static void Quit();
    static bool IsQuitting();
    // Destroys everything; the next scene has another number.
    static void End();
    static uint64_t Number();

private:
    friend class Component;
    friend class SceneObject;
    static void Wake(const std::vector<Ref<Component>>& components);
    static void Sleep(Component& component);
    template <class List>
    static auto LastLiving(const List& list) -> decltype(&*list.back());
    static void DisposeObject(SceneObject& object);
    static void DisposeComponent(Component& component);
};

}  // namespace engine
