/*
 * Answers casts, sweeps, overlaps and closest points against the triangles of a mesh. Place()
 * notes the pose, its inverse, and the number and version of the mesh, and drops a tree that no
 * longer fits; Tree() builds it again for the next search. Searches walk the tree in the mesh's
 * own space, and InWorld() brings back the triangles they reach. A convex mesh is also solid,
 * which Fills() answers.
 */
#include "engine/physics/mesh_collider.h"

#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/triangle_tree.h"

namespace engine {

void MeshCollider::SetMesh(Shared<Mesh> newMesh) {
    mesh = std::move(newMesh);
    Changed();
}

void MeshCollider::SetConvex(bool makeConvex) {
    if (convex == makeConvex) return;
    convex = makeConvex;
    // The mesh keeps its number and version here, so IsOutdated() would not notice that the tree
    // has become the wrong kind.
    tree = nullptr;
    Changed();
}

void MeshCollider::OnCreated() {
    const auto* renderer = Get<MeshRenderer>();
    if (!mesh && renderer) SetMesh(renderer->GetMesh());
}

Bounds MeshCollider::Place() {
    // Comes before the new numbers are noted, as it compares the mesh with the old ones.
    if (IsOutdated()) tree = nullptr;
    const Mesh* current = mesh.Get();
    placedMesh = current ? current->Number() : 0;
    placedVersion = current ? current->Version() : 0;
    if (current) current->Watch();
    const Matrix4& pose = Pose().World();
    const float volume = pose.Determinant();
    // A pose without volume has no inverse, so the bounds stay empty and the old matrices are left
    // alone.
    if (!current || volume == 0) return {};
    world = Affine(pose);
    inverse = Affine(pose.Inverse());
    mirrored = volume < 0;
    return current->LocalBounds().Transformed(pose);
}

bool MeshCollider::IsOutdated() const {
    const Mesh* current = mesh.Get();
    return current ? current->Number() != placedMesh || current->Version() != placedVersion : placedMesh != 0;
}

const TriangleTree& MeshCollider::Tree() const {
    if (!tree) tree = TriangleTree::Of(*mesh, convex);
    return *tree;
}

// A mirrored triangle would show its back.
Triangle MeshCollider::InWorld(const Triangle& t) const {
    // Swapping two corners turns the facing around. With x scaled by -1, the corners (0,0,0),
    // (0,0,1), (1,0,0) would face down instead of up.
    return mirrored ? Triangle{world.Point(t.a), world.Point(t.c), world.Point(t.b)}
                    : Triangle{world.Point(t.a), world.Point(t.b), world.Point(t.c)};
}

std::optional<Impact> MeshCollider::Cast(const Ray& ray, float length) const {
    // The direction keeps the length that the inverse gives it, so distances mean the same in both
    // spaces. At a scale of 2 it is 0.5 long, and a surface 3 away in the mesh is met at 6, as in
    // the world.
    float distance = length;
    const Triangle* hit =
        Tree().Raycast(inverse.Point(ray.origin), inverse.Direction(ray.direction), distance);
    if (!hit) return std::nullopt;
    return Impact{distance, Unit(InWorld(*hit).Facing()), ray.At(distance)};
}

Sweep MeshCollider::Meet(const Box& moving, Vector3 direction, float length, Impact& impact) const {
    const Vector3 way = moving.DirectionToLocal(direction);
    const Path path(inverse.Point(moving.pose.origin), inverse.Direction(direction),
                    moving.Around(inverse).Size() * 0.5f);
    Triangle nearest;
    // A box deep within a solid may reach no triangle at all, so its center is asked first.
    bool found = false, inside = convex && Fills(moving.pose.origin);
    float limit = length;
    Tree().Nearest(
        limit, [&](const Bounds& bounds) { return inside ? INFINITE : path.Enter(bounds, limit); },
        [&](const Triangle& one) {
            const Triangle triangle = moving.ToLocal(InWorld(one));
            Impact candidate;
            const Sweep outcome = Move(moving.half, way, limit, triangle, candidate);
            inside |= outcome == Sweep::StartsInside;
            if (outcome != Sweep::Hit) return;
            impact = candidate;
            limit = candidate.distance;
            nearest = triangle;
            found = true;
        });
    if (inside) return Sweep::StartsInside;
    if (!found) return Sweep::Miss;
    // Move() leaves the point open, so it is worked out once, for the nearest triangle, and taken
    // from the box's space into the world.
    impact.point = moving.pose.Point(SharedPoint(moving.half, way * impact.distance, nearest));
    impact.normal = moving.pose.Direction(impact.normal);
    return Sweep::Hit;
}

template <class Test>
bool MeshCollider::AnyTriangle(const Bounds& localArea, const Test& test) const {
    // Holds only the latest answer, so the search has to end at the first true.
    bool found = false;
    Tree().Within(localArea, [&](const Triangle& one) {
        found = test(InWorld(one));
        return !found;
    });
    return found;
}

bool MeshCollider::Overlaps(const Box& box) const {
    return AnyTriangle(box.Around(inverse),
                       [&](const Triangle& one) { return engine::Overlaps(box.half, box.ToLocal(one)); }) ||
           Fills(box.pose.origin);
}

bool MeshCollider::Overlaps(const Capsule& capsule) const {
    return AnyTriangle(inverse.Around(capsule.Around()),
                       [&](const Triangle& one) { return engine::Overlaps(one, capsule); }) ||
           Fills(capsule.from);
}

bool MeshCollider::Overlaps(const Collider& other) const {
    // Two meshes would hand the question back and forth without end.
    return !dynamic_cast<const MeshCollider*>(&other) && other.Overlaps(*this);
}

// Where no triangle is in reach, a shape is inside a solid when any of its points is.
bool MeshCollider::Fills(Vector3 point) const {
    return convex && Tree().Contains(inverse.Point(point));
}

Vector3 MeshCollider::Closest(Vector3 point) const {
    if (Fills(point)) return point;
    Vector3 closest = point;
    float limit = INFINITE;
    Tree().Nearest(
        limit,
        [&](const Bounds& bounds) {
            // Measured in the world, since an uneven scale can change which triangle is nearest.
            const Bounds there = world.Around(bounds);
            return Vector3::Distance(there.ClosestPoint(point), point);
        },
        [&](const Triangle& one) {
            const Vector3 candidate = engine::ClosestPoint(InWorld(one), point);
            const float distance = Vector3::Distance(candidate, point);
            if (distance >= limit) return;
            limit = distance;
            closest = candidate;
        });
    return closest;
}

}  // namespace engine
