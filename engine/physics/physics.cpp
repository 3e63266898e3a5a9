/*
 * Answers rays, sweeps and overlaps over the colliders of the scene, and runs the fixed steps of
 * the physics. A query first turns away input that leads nowhere, then lets the collider index
 * propose candidates, asks each collider for the exact answer, and sorts what counts into the
 * caller's buffer. Casts keep the nearest hits and overlaps the oldest colliders, so neither needs
 * memory of its own. Advance() collects the time of the frames and spends it in steps, each of
 * which runs the hooks of the scene before the triggers.
 */
#include "engine/physics/physics.h"

#include <algorithm>

#include "engine/object/scene.h"
#include "engine/physics/collider_index.h"
#include "engine/physics/trigger_contacts.h"

namespace engine {
namespace {

constexpr float STEP = 0.02f;
constexpr int MOST_STEPS = 5;  // in a frame; what a stall leaves behind is not made up for

// Seconds that have passed but not been stepped yet. It may fall a hair below zero, because a step
// can run slightly early.
float due = 0;
bool simulating = true;

bool IsFinite(Vector3 v) {
    return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z);
}

bool IsFinite(const OrientedBox& box) {
    const Quaternion& q = box.rotation;
    // One sum is enough for the four parts: a part that is infinite or not a number leaves the sum
    // not finite either.
    return IsFinite(box.center) && IsFinite(box.halfSize) && std::isfinite(q.x + q.y + q.z + q.w);
}

// Nothing when it leads nowhere.
std::optional<Ray> Straight(const Ray& ray, float length) {
    const Ray straight{ray.origin, ray.direction.Normalized()};
    // A usable direction now has a length of one, so 0.5 tells it from zero. Comparisons with
    // something that is not a number are false, which turns away such directions and lengths as
    // well.
    const bool leadsOn = IsFinite(ray.origin) && straight.direction.LengthSquared() > 0.5f && length >= 0;
    return leadsOn ? std::optional(straight) : std::nullopt;
}

bool Counts(const Collider& collider, Triggers triggers) {
    return (triggers == Triggers::Include || !collider.IsTrigger()) && collider.IsActive();
}

// The nearest hits so far, in their order.
class NearestHits {
public:
    NearestHits(std::span<Hit> buffer, float length) : limit(length), buffer(buffer) {}

    void Take(Collider& collider, const Impact& impact) {
        const auto comesBefore = [&](const Hit& other) {
            return impact.distance < other.distance ||
                   (impact.distance == other.distance &&
                    ColliderIndex::Age(collider) < ColliderIndex::Age(*other.collider));
        };
        // Searches from the back for the place of the hit. With room for two and hits at 3 and 5,
        // one at 4 gets place 1: the count stays 2, the 5 is overwritten, and the limit drops to
        // 4.
        size_t place = count;
        while (place > 0 && comesBefore(buffer[place - 1])) --place;
        // The buffer is full of hits that come before this one.
        if (place == buffer.size()) return;
        if (count < buffer.size()) ++count;
        std::move_backward(buffer.begin() + place, buffer.begin() + count - 1, buffer.begin() + count);
        buffer[place] = {&collider, &collider.Owner(), impact.point, impact.normal, impact.distance};
        // Set only once the buffer is full; until then a farther hit still finds a place.
        if (count == buffer.size()) limit = buffer.back().distance;
    }
    std::span<Hit> Result() const { return buffer.first(count); }

    float limit;  // farther hits would find no place

private:
    std::span<Hit> buffer;
    size_t count = 0;
};

std::optional<Hit> First(std::span<Hit> hits) {
    return hits.empty() ? std::nullopt : std::optional(hits[0]);
}

template <class Shape>
std::span<Collider*> Overlapping(const Shape& shape, std::span<Collider*> buffer, LayerMask layers,
                                 Triggers triggers) {
    size_t count = 0;
    ColliderIndex::Current().Within(shape.Around(), layers, [&](Collider& collider) {
        size_t place = count;
        while (place > 0 && ColliderIndex::Age(collider) < ColliderIndex::Age(*buffer[place - 1])) --place;
        // The test of the shapes comes last, so a collider that is too young for a full buffer, or
        // does not count, never gets that far.
        if (place == buffer.size() || !Counts(collider, triggers) || !collider.Overlaps(shape)) return;
        if (count < buffer.size()) ++count;
        std::move_backward(buffer.begin() + place, buffer.begin() + count - 1, buffer.begin() + count);
        buffer[place] = &collider;
    });
    return buffer.first(count);
}

}  // namespace

std::optional<Hit> Physics::Raycast(const Ray& ray, float length, LayerMask layers, Triggers triggers) {
    Hit hit;
    // The hit is copied out of the local buffer before that buffer is gone.
    return First(RaycastAll(ray, {&hit, 1}, length, layers, triggers));
}

std::span<Hit> Physics::RaycastAll(const Ray& ray, std::span<Hit> buffer, float length, LayerMask layers,
                                   Triggers triggers) {
    const auto straight = Straight(ray, length);
    if (buffer.empty() || !straight) return {};
    NearestHits hits(buffer, length);
    ColliderIndex::Current().Along(Path(straight->origin, straight->direction), hits.limit, layers,
                                   [&](Collider& collider) {
                                       const auto impact = collider.Cast(*straight, hits.limit);
                                       if (impact && Counts(collider, triggers)) hits.Take(collider, *impact);
                                   });
    return hits.Result();
}

bool Physics::IsBlocked(const Ray& ray, float length, LayerMask layers,
                        const std::function<bool(const SceneObject&)>& blocks) {
    constexpr float FOUND = -1;  // nothing lies before it, which ends the search
    const auto straight = Straight(ray, length);
    if (!straight) return false;
    ColliderIndex::Current().Along(Path(straight->origin, straight->direction), length, layers,
                                   [&](Collider& collider) {
                                       // The caller's function comes last and is asked only about
                                       // objects that the ray really meets. Triggers never block.
                                       if (Counts(collider, Triggers::Skip) &&
                                           collider.Cast(*straight, length) && blocks(collider.Owner()))
                                           length = FOUND;
                                   });
    // No caller can pass this value in, since Straight() refuses negative lengths.
    return length == FOUND;
}

std::optional<Hit> Physics::BoxCast(const OrientedBox& box, Vector3 direction, float length, LayerMask layers,
                                    Triggers triggers) {
    Hit hit;
    return First(BoxCastAll(box, direction, {&hit, 1}, length, layers, triggers));
}

std::span<Hit> Physics::BoxCastAll(const OrientedBox& box, Vector3 direction, std::span<Hit> buffer,
                                   float length, LayerMask layers, Triggers triggers) {
    const Vector3 way = direction.Normalized();
    // The comparisons are negated so that values that are not numbers are refused too. An infinite
    // length passes.
    if (buffer.empty() || !IsFinite(box) || !(way.LengthSquared() > 0.5f) || !(length >= 0)) return {};
    const Box moving(box.center, box.rotation, box.halfSize);
    NearestHits hits(buffer, length);
    // The index is searched with the upright box around the turned one, which is never too small;
    // Meet() then tests the turned box itself.
    ColliderIndex::Current().Along(Path(box.center, way, moving.Around().Size() * 0.5f), hits.limit, layers,
                                   [&](Collider& collider) {
                                       Impact impact;
                                       if (collider.Meet(moving, way, hits.limit, impact) != Sweep::Hit)
                                           return;
                                       if (Counts(collider, triggers)) hits.Take(collider, impact);
                                   });
    return hits.Result();
}

std::span<Collider*> Physics::OverlapSphere(Vector3 center, float radius, std::span<Collider*> buffer,
                                            LayerMask layers, Triggers triggers) {
    return OverlapCapsule(center, center, radius, buffer, layers, triggers);
}

std::span<Collider*> Physics::OverlapBox(const OrientedBox& box, std::span<Collider*> buffer,
                                         LayerMask layers, Triggers triggers) {
    if (!IsFinite(box)) return {};
    return Overlapping(Box(box.center, box.rotation, box.halfSize), buffer, layers, triggers);
}

std::span<Collider*> Physics::OverlapCapsule(Vector3 from, Vector3 to, float radius,
                                             std::span<Collider*> buffer, LayerMask layers,
                                             Triggers triggers) {
    // A radius of zero finds nothing, and neither does one that is negative, infinite or not a
    // number.
    if (!IsFinite(from) || !IsFinite(to) || !(radius > 0 && radius < INFINITE)) return {};
    return Overlapping(Capsule{from, to, radius}, buffer, layers, triggers);
}

void Physics::SetSimulating(bool simulate) {
    simulating = simulate;
}

bool Physics::IsSimulating() {
    return simulating;
}

void Physics::Reset() {
    due = 0;
    simulating = true;
}

void Physics::Advance(float delta) {
    // A frame of 0.05 seconds runs two steps and leaves 0.01 for the next. After a stall of one
    // second five steps run, and the 0.9 left over are cut below.
    due += delta;
    // A frame that is as long as a step may measure a hair less.
    for (int i = 0; i < MOST_STEPS && due > STEP * 0.999f; ++i) {
        due -= STEP;
        // The hooks run even while the simulation is off. They come first, so the triggers see
        // what the hooks have moved in the same step.
        Scene::RunPhysicsStepHooks();
        if (simulating) TriggerContacts::Step();
    }
    // Just too little for a step of its own, so a stall does not cause a row of extra steps in
    // later frames.
    due = std::min(due, STEP * 0.999f);
}

}  // namespace engine
