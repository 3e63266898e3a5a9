/*
 * Keeps the root objects and leads components through their life. Wake and Sleep put components on
 * the hook lists and take them off, and the Run methods go over those lists in each frame.
 * Destruction has two stages: the Dispose methods run the last hooks, cut all references and hand
 * the memory to remains, and RunDestruction frees it later. Hooks may create, disable or destroy
 * others at almost any point, so flags are set before a hook runs and lists are read afresh after
 * it.
 */
#include "engine/object/scene.h"

#include <algorithm>
#include <deque>

#include "engine/time/log.h"

namespace engine {
namespace {

// Components that want one of the frame's moments, in the order in which they woke.
class Callbacks {
public:
    void Add(Component& component) { list.push_back(&component); }
    void Remove(const Component& component) {
        // A gap keeps the places of the others while a pass goes over the list.
        const auto found = std::find(list.begin(), list.end(), &component);
        if (found != list.end()) *found = nullptr, hasGaps = true;
    }
    // The count is taken up front, so a component added during a pass waits for the next one. The
    // list is indexed anew each time because a hook may make it grow and move.
    template <class Hook>
    void Run(const char* what, const Hook& hook) {
        for (size_t i = 0, count = list.size(); i < count; ++i) {
            if (Component* component = list[i]) Guarded(what, [&] { hook(*component); });
        }
        if (hasGaps) std::erase(list, nullptr);
        hasGaps = false;
    }
    void Clear() { list.clear(); }

private:
    std::vector<Component*> list;
    bool hasGaps = false;
};

// Plain pointers that own nothing: an object is freed only after DisposeObject has passed it to
// remains.
std::vector<SceneObject*> roots;
std::vector<Ref<Component>> toStart;
Callbacks frameHooks, stepHooks, afterFrameHooks, pauseHooks;
// Kept as ids, so an object queued twice, or destroyed in the meantime, is simply not found when
// its turn comes.
std::vector<ObjectId> toDestroy;
// Destroyed already, but valid memory until the frame ends. Each comes before what it belonged to.
std::deque<std::unique_ptr<Object>> remains;
// In a frame: the display forgets what is freed, which for a large home takes it longer than one.
constexpr int MOST_FREED = 4000;
bool quitting = false;
uint64_t number = 1;

void Reserve(CopyScope& scope, const SceneObject& original) {
    scope.Reserve(original);
    for (const auto& component : original.Components()) scope.Reserve(*component);
    for (const SceneObject* child : original.Children()) Reserve(scope, *child);
}

}  // namespace

// The latest that nobody has begun to destroy.
template <class List>
auto Scene::LastLiving(const List& list) -> decltype(&*list.back()) {
    // Skipping those that are ending keeps the disposal loops finite: a member whose hook is still
    // running further up the stack stays in the list, and disposing of it again does nothing.
    const auto found = std::find_if(list.rbegin(), list.rend(), [](const auto& one) { return !one->ending; });
    return found == list.rend() ? nullptr : &**found;
}

SceneObject& Scene::Create(std::string name, SceneObject* parent) {
    auto* object = new SceneObject(std::move(name));
    object->parent = parent;
    object->Siblings().push_back(object);
    object->activeInScene = !parent || parent->activeInScene;
    return *object;
}

SceneObject& Scene::Copy(const SceneObject& original, SceneObject* parent) {
    SceneObject* copy = nullptr;
    {
        // This scope must close before any hook runs; inside it, copying a Ref to an original
        // yields a Ref to its copy.
        CopyScope scope;
        Reserve(scope, original);
        const auto copyTree = [](const auto& self, const SceneObject& source,
                                 SceneObject* above) -> SceneObject* {
            auto* object = new SceneObject(source);
            object->parent = above;
            object->Siblings().push_back(object);
            for (const auto& component : source.components) {
                // The new object is not active in the scene yet, so Attach wakes nothing here;
                // UpdateActivity wakes the whole tree together.
                object->Attach(component->type->copy(*component), *component->type);
            }
            // By index and count: a copy placed below its own original must not be copied again.
            for (size_t i = 0, count = source.children.size(); i < count; ++i)
                self(self, *source.children[i], object);
            return object;
        };
        copy = copyTree(copyTree, original, parent);
    }
    copy->UpdateActivity();
    return *copy;
}

void Scene::Destroy(Object* object) {
    if (object) toDestroy.push_back(object->Id());
}

// Objects that are neither scene objects nor components are left alone. One whose disposal is
// under way still counts as living here, and its ending flag stops the second round.
void Scene::DestroyNow(Object* object) {
    if (!object || object->IsDestroyed()) return;
    if (auto* sceneObject = dynamic_cast<SceneObject*>(object)) {
        DisposeObject(*sceneObject);
    } else if (auto* component = dynamic_cast<Component*>(object)) {
        DisposeComponent(*component);
    }
}

const std::vector<SceneObject*>& Scene::Roots() {
    return roots;
}

SceneObject* Scene::Find(std::string_view path) {
    const size_t slash = path.find('/');
    const auto search = [&](const auto& self, const std::vector<SceneObject*>& objects) -> SceneObject* {
        for (SceneObject* object : objects) {
            if (!object->IsActive()) continue;
            // For "Doors/Left" this compares "Doors" and leaves "Left" to FindChild. If that fails
            // the search goes on, as another "Doors" may have it.
            if (object->name == path.substr(0, slash)) {
                if (slash == std::string_view::npos) return object;
                if (SceneObject* found = object->FindChild(path.substr(slash + 1))) return found;
            }
            if (SceneObject* found = self(self, object->Children())) return found;
        }
        return nullptr;
    };
    return search(search, roots);
}

// Two passes, so that every OnCreated of the batch has run before the first OnEnabled. Each step
// checks the reference and flags again, since an earlier hook may have destroyed, disabled or
// already woken the component.
void Scene::Wake(const std::vector<Ref<Component>>& components) {
    for (const auto& component : components) {
        // Only the object's activity counts here: a disabled component is created too, but not
        // enabled.
        if (!component || component->created || !component->owner->IsActive()) continue;
        component->created = true;
        Guarded(component->ClassName(), [&] { component->OnCreated(); });
    }
    for (const auto& reference : components) {
        Component* component = reference.Get();
        if (!component || component->running || !component->created || !component->IsActive()) continue;
        component->running = true;
        if (component->type->wantsFrame) frameHooks.Add(*component);
        if (component->type->wantsStep) stepHooks.Add(*component);
        if (component->type->wantsAfterFrame) afterFrameHooks.Add(*component);
        if (component->type->wantsPauses) pauseHooks.Add(*component);
        if (!component->started) toStart.emplace_back(*component);
        Guarded(component->ClassName(), [&] { component->OnEnabled(); });
    }
}

// The running flag pairs the hooks: without an OnEnabled before it there is no OnDisabled.
void Scene::Sleep(Component& component) {
    if (!component.running) return;
    component.running = false;
    if (component.type->wantsFrame) frameHooks.Remove(component);
    if (component.type->wantsStep) stepHooks.Remove(component);
    if (component.type->wantsAfterFrame) afterFrameHooks.Remove(component);
    if (component.type->wantsPauses) pauseHooks.Remove(component);
    Guarded(component.ClassName(), [&] { component.OnDisabled(); });
}

void Scene::DisposeObject(SceneObject& object) {
    if (object.ending) return;  // one of its own hooks asks for it again
    object.ending = true;
    // From the leaves up, so that a component can still reach everything above it in its last moment.
    while (SceneObject* child = LastLiving(object.children)) DisposeObject(*child);
    while (Component* component = LastLiving(object.components)) DisposeComponent(*component);
    // The object leaves the tree and loses its identity only after all hooks below it, which can
    // therefore still find it.
    std::erase(object.Siblings(), &object);
    object.Forget();
    remains.emplace_back(&object);
}

// Sleep comes first so that OnDisabled precedes OnDestroyed; references still work in both.
void Scene::DisposeComponent(Component& component) {
    if (component.ending) return;
    component.ending = true;
    component.StopAllRoutines();
    Sleep(component);
    Guarded(component.ClassName(), [&] { component.OnDestroyed(); });
    component.Forget();
    // Looked up only now, because the hooks may have shifted the places in this list.
    auto& siblings = component.owner->components;
    const auto place = std::find_if(siblings.begin(), siblings.end(),
                                    [&](const auto& one) { return one.get() == &component; });
    remains.push_back(std::move(*place));
    siblings.erase(place);
}

// A component that is enabled but not started is on the list already; it is passed over until
// RunStartHooks has reached it. The frame and after-frame hooks do the same.
void Scene::RunPhysicsStepHooks() {
    stepHooks.Run("Physics step", [](Component& component) {
        if (component.started) component.OnPhysicsStep();
    });
}

void Scene::RunStartHooks() {
    // Those made by others' start hooks still start in this frame.
    for (size_t i = 0; i < toStart.size(); ++i) {
        Component* component = toStart[i].Get();
        // One disabled before its start drops out here; Wake queues it again when it is enabled.
        // That can leave duplicates, which the started flag filters out.
        if (!component || component->started || !component->running) continue;
        component->started = true;
        Guarded(component->ClassName(), [&] { component->OnStart(); });
    }
    toStart.clear();
}

void Scene::RunFrameHooks() {
    frameHooks.Run("Frame", [](Component& component) {
        if (component.started) component.OnFrame();
    });
}

void Scene::RunAfterFrameHooks() {
    afterFrameHooks.Run("After frame", [](Component& component) {
        if (component.started) component.OnAfterFrame();
    });
}

void Scene::RunDestruction() {
    // The size is read each time, so what OnDestroyed hooks queue is still destroyed in this call.
    for (size_t i = 0; i < toDestroy.size(); ++i) DestroyNow(Object::Find(toDestroy[i]));
    toDestroy.clear();
    for (int i = 0; i < MOST_FREED && !remains.empty(); ++i) {
        // Taken off the queue before its destructor runs at the end of the loop body.
        const auto ended = std::move(remains.front());
        remains.pop_front();
    }
}

// Unlike the frame hooks, this also reaches components that have not started yet; disabled ones
// hear nothing.
void Scene::Pause(bool paused) {
    pauseHooks.Run("Pause", [&](Component& component) { component.OnPaused(paused); });
}

// Runs once per scene, until End resets the flag. Inactive components are told too, provided they
// were created.
void Scene::Quit() {
    if (quitting) return;
    quitting = true;
    for (Component* component : FindAll<Component>(Inactive::Include)) {
        if (component->created) Guarded(component->ClassName(), [&] { component->OnQuitting(); });
    }
}

bool Scene::IsQuitting() {
    return quitting;
}

void Scene::End() {
    Quit();
    while (!roots.empty()) DisposeObject(*roots.back());
    // Each round frees at most MOST_FREED, so 9000 remains take three: 4000, 4000 and 1000. The
    // first round runs in any case and empties the queue of Destroy.
    do RunDestruction();
    while (!remains.empty());
    toStart.clear();
    frameHooks.Clear();
    stepHooks.Clear();
    afterFrameHooks.Clear();
    pauseHooks.Clear();
    quitting = false;
    ++number;
}

uint64_t Scene::Number() {
    return number;
}

}  // namespace engine
