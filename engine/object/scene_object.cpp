/*
 * Keeps the tree of scene objects consistent while objects move, switch on or off and gain
 * components. An object is active in the scene if it is active itself and its parent is active in
 * the scene; UpdateActivity restores this rule after each change and passes the affected
 * components to Scene::Wake or Scene::Sleep. Siblings gives parented and root objects the same
 * kind of list, so reordering needs no special case for roots.
 */
#include "engine/object/scene_object.h"

#include <algorithm>

#include "engine/object/scene.h"

namespace engine {

// Starts inactive in the scene whatever the original is, so that no hook runs until Scene::Copy
// has built the whole tree.
SceneObject::SceneObject(const SceneObject& original)
    : Object(original),
      name(original.name),
      tag(original.tag),
      pose(*this),
      layer(original.layer),
      activeSelf(original.activeSelf),
      activeInScene(false) {
    pose.SetLocalPose(original.pose.LocalPosition(), original.pose.LocalRotation(),
                      original.pose.LocalScale());
}

void SceneObject::SetParent(SceneObject* newParent, Keep keep) {
    if (newParent == parent) return;
    // IsBelow counts the object itself, so this also refuses making it its own parent.
    if (newParent && newParent->IsBelow(*this))
        throw std::logic_error("An object can't be moved below itself");
    // Read before the tree changes, since the world pose depends on the parent.
    const Matrix4 world = pose.World();
    const Quaternion rotation = pose.Rotation();

    std::erase(Siblings(), this);
    parent = newParent;
    Siblings().push_back(this);

    if (keep == Keep::WorldPose) {
        const Matrix4 local = parent ? parent->pose.World().Inverse() * world : world;
        const Quaternion turn = parent ? parent->pose.ToLocal(rotation) : rotation;
        const Quaternion back = turn.Inverse();
        // Turning each axis back by the new rotation leaves its scale in its own coordinate, sign
        // included. Shear shows in the other two and is dropped, as a local pose can't hold it.
        pose.SetLocalPose(
            local.Position(), turn,
            {(back * local.Direction(Vector3::Right())).x, (back * local.Direction(Vector3::Up())).y,
             (back * local.Direction(Vector3::Forward())).z});
    } else {
        pose.Moved();
    }
    UpdateActivity();
    TellRearranged();
}

int SceneObject::Index() const {
    const auto& siblings = Siblings();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetIndex(int index) {
    auto& siblings = Siblings();
    std::erase(siblings, this);
    // Clamped after the removal: among four siblings, 9 becomes 3, the last place, and -1 becomes
    // 0.
    const auto place = std::clamp<std::ptrdiff_t>(index, 0, static_cast<std::ptrdiff_t>(siblings.size()));
    siblings.insert(siblings.begin() + place, this);
    TellRearranged();
}

void SceneObject::TellRearranged() {
    // By index, as a hook may add components and make the list move.
    for (size_t i = 0; i < components.size(); ++i) components[i]->OnRearranged();
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* object = this; object; object = object->parent) {
        if (object == &other) return true;
    }
    return false;
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    const size_t slash = path.find('/');
    for (SceneObject* child : children) {
        if (child->name != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return child;
        // Without a match the loop goes on, since siblings may share a name.
        if (SceneObject* found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

void SceneObject::SetActive(bool active) {
    if (activeSelf == active) return;
    activeSelf = active;
    UpdateActivity();
}

void SceneObject::SetLayer(int newLayer) {
    if (newLayer < 0 || newLayer > 31)
        throw std::out_of_range("There is no layer " + std::to_string(newLayer));
    layer = newLayer;
    for (const auto& component : components) {
        if (component->type->wantsMoves) component->OnMoved();
    }
}

void SceneObject::SetLayerOfAll(int newLayer) {
    SetLayer(newLayer);
    for (SceneObject* child : children) child->SetLayerOfAll(newLayer);
}

// Owner and type must be set before Wake, which reads both. On an inactive object the hooks wait
// until UpdateActivity finds it active.
Component& SceneObject::Attach(std::unique_ptr<Component> component, const ComponentClass& type) {
    Component& added = *component;
    added.owner = this;
    added.type = &type;
    hasFollowers |= type.wantsMoves;
    components.push_back(std::move(component));
    if (activeInScene) Scene::Wake({Ref<Component>(added)});
    return added;
}

// Settles who is active from here down, and only then tells the components: their hooks see the final state.
void SceneObject::UpdateActivity() {
    std::vector<Ref<Component>> changed;
    const auto settle = [&changed](const auto& self, SceneObject& object) -> void {
        const bool active = object.activeSelf && (!object.parent || object.parent->activeInScene);
        // If nothing changes here, nothing below can change either, so the whole branch is
        // skipped.
        if (object.activeInScene == active) return;
        object.activeInScene = active;
        for (const auto& component : object.components) {
            changed.emplace_back(*component);
            if (component->type->wantsMoves) component->OnMoved();
        }
        for (SceneObject* child : object.children) self(self, *child);
    };
    settle(settle, *this);
    if (activeInScene) {
        Scene::Wake(changed);
        return;
    }
    for (const auto& component : changed) {
        if (!component) continue;
        // Also needed for disabled components, which Sleep passes over: their routines may still
        // be going.
        component->StopAllRoutines();
        Scene::Sleep(*component);
    }
}

std::vector<SceneObject*>& SceneObject::Siblings() const {
    // The list behind Roots is not const itself, which makes casting the const away valid.
    return parent ? parent->children : const_cast<std::vector<SceneObject*>&>(Scene::Roots());
}

}  // namespace engine
