// Spatial queries and triggers. Every query sees the poses, meshes and switches of this very moment.
#pragma once

#include <functional>
#include <optional>
#include <span>

#include "engine/math/shapes.h"
#include "engine/object/layers.h"

namespace engine {

class Collider;
class SceneObject;

enum class Triggers { Skip, Include };

struct Hit {
    Collider* collider = nullptr;
    SceneObject* object = nullptr;  // the collider's
    Vector3 point;
    Vector3 normal;  // of the surface that was hit, pointing out of it
    float distance = 0;
};

struct OrientedBox {
    Vector3 center;
    Vector3 halfSize;
    Quaternion rotation;
};

// Lists are the filled part of the caller's buffer. Disabled and inactive colliders don't exist for queries,
// and what merely touches is separate. Numbers that aren't finite find nothing; only lengths may be infinite.
class Physics {
public:
    // Rays and moving boxes go through the back of faces and ignore a collider they start in. A list holds
    // the nearest hits, one for each collider, nearest first.
    static std::optional<Hit> Raycast(const Ray& ray, float length = INFINITE, LayerMask layers = ALL_LAYERS,
                                      Triggers triggers = Triggers::Skip);
    static std::span<Hit> RaycastAll(const Ray& ray, std::span<Hit> buffer, float length = INFINITE,
                                     LayerMask layers = ALL_LAYERS, Triggers triggers = Triggers::Skip);
    // Whether a ray meets anything that blocks it, be it near or far.
    static bool IsBlocked(const Ray& ray, float length, LayerMask layers,
                          const std::function<bool(const SceneObject&)>& blocks);
    static std::optional<Hit> BoxCast(const OrientedBox& box, Vector3 direction, float length = INFINITE,
                                      LayerMask layers = ALL_LAYERS, Triggers triggers = Triggers::Skip);
    static std::span<Hit> BoxCastAll(const OrientedBox& box, Vector3 direction, std::span<Hit> buffer,
                                     float length = INFINITE, LayerMask layers = ALL_LAYERS,
                                     Triggers triggers = Triggers::Skip);

    // The colliders made first come first, and fill a buffer that is too small.
    static std::span<Collider*> OverlapSphere(Vector3 center, float radius, std::span<Collider*> buffer,
                                              LayerMask layers = ALL_LAYERS,
                                              Triggers triggers = Triggers::Skip);
    static std::span<Collider*> OverlapBox(const OrientedBox& box, std::span<Collider*> buffer,
                                           LayerMask layers = ALL_LAYERS, Triggers triggers = Triggers::Skip);
    // All points less than `radius` from the line between the two ends.
    static std::span<Collider*> OverlapCapsule(Vector3 from, Vector3 to, float radius,
                                               std::span<Collider*> buffer, LayerMask layers = ALL_LAYERS,
                                               Triggers triggers = Triggers::Skip);

    // Off: triggers keep silent, unless something inside them is destroyed. All else goes on.
    static void SetSimulating(bool simulate);
    static bool IsSimulating();

    // --- For the frame ---
    static void Reset();
    static void Advance(float delta);  // runs the steps that are due
};

}  // namespace engine
