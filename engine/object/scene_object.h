// A thing in the scene: a place in the tree with a pose, a layer and components.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object/component.h"
#include "engine/object/layers.h"
#include "engine/object/transform.h"

namespace engine {

enum class Inactive { Skip, Include };
enum class Keep { WorldPose, LocalPose };

class SceneObject final : public Object {
public:
    std::string name;
    std::string tag;
    Transform pose;

    // --- The tree ---
    SceneObject* Parent() const { return parent; }
    const std::vector<SceneObject*>& Children() const { return children; }
    void SetParent(SceneObject* newParent, Keep keep = Keep::WorldPose);
    int Index() const;  // among its siblings
    void SetIndex(int index);
    bool IsBelow(const SceneObject& other) const;  // an object counts as below itself
    // A child by name, or by a path such as "Doors/Left".
    SceneObject* FindChild(std::string_view path) const;

    // --- Activity ---
    bool IsActiveSelf() const { return activeSelf; }
    bool IsActive() const { return activeInScene; }  // itself and all above it
    void SetActive(bool active);

    int Layer() const { return layer; }
    void SetLayer(int newLayer);
    void SetLayerOfAll(int newLayer);  // also of everything below

    // --- Components ---
    template <class T, class... Args>
    T& Add(Args&&... args) {
        return static_cast<T&>(
            Attach(std::make_unique<T>(std::forward<Args>(args)...), ComponentClass::Of<T>()));
    }
    Component& Add(const ComponentClass& type) { return Attach(type.make(), type); }
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    // By class, base class or interface; null when there is none.
    template <class T>
    T* Get() const {
        for (const auto& one : components) {
            if (auto* found = Cast<T>(one.get())) return found;
        }
        return nullptr;
    }
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    // Itself first, then depth first.
    template <class T>
    T* GetBelow(Inactive inactive = Inactive::Skip) const {
        T* found = nullptr;
        Search<T>(inactive, [&](T& one) {
            found = &one;
            return false;
        });
        return found;
    }
    template <class T>
    std::vector<T*> GetAllBelow(Inactive inactive = Inactive::Skip) const {
        std::vector<T*> found;
        Search<T>(inactive, [&](T& one) {
            found.push_back(&one);
            return true;
        });
        return found;
    }
    template <class T>
    T* GetAbove() const {  // itself first
        for (const SceneObject* object = this; object; object = object->parent) {
            if (T* found = object->Get<T>()) return found;
        }
        return nullptr;
    }

private:
    friend class Scene;
    friend class Component;
    friend class Transform;

    explicit SceneObject(std::string name) : name(std::move(name)), pose(*this) {}
    // The object alone, without parent, children and components.
    SceneObject(const SceneObject& original);

    // False from the visitor ends the search, and the answer is false then.
    template <class T, class Visitor>
    bool Search(Inactive inactive, const Visitor& visit) const {
        if (!activeInScene && inactive == Inactive::Skip) return true;
        for (size_t i = 0; i < components.size(); ++i) {
            T* found = Cast<T>(components[i].get());
            if (found && !visit(*found)) return false;
        }
        for (size_t i = 0; i < children.size(); ++i) {
            if (!children[i]->Search<T>(inactive, visit)) return false;
        }
        return true;
    }

    Component& Attach(std::unique_ptr<Component> component, const ComponentClass& type);
    void UpdateActivity();
    void TellRearranged();
    void WakeComponents();
    std::vector<SceneObject*>& Siblings() const;

    SceneObject* parent = nullptr;
    std::vector<SceneObject*> children;
    std::vector<std::unique_ptr<Component>> components;
    int layer = 0;
    bool activeSelf = true;
    bool activeInScene = true;
    bool hasFollowers = false;  // a component that wants to hear of moves
    bool ending = false;
};

template <class T>
T* Component::Get() const {
    return owner->Get<T>();
}

}  // namespace engine
