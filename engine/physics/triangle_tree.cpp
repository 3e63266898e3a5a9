/*
 * Builds a tree of bounds over a mesh's triangles, or over those of its convex hull, and finds the
 * nearest front that a ray hits. Of shares finished trees between users of the same mesh, and the
 * constructor drops triangles without area before Build sorts the rest in place. Nodes refer to
 * triangles by position, so their order must not change afterwards. Raycast looks at each
 * candidate through a RayView made once per ray.
 */
#include "engine/physics/triangle_tree.h"

#include <algorithm>
#include <map>

#include "engine/graphics/mesh.h"
#include "engine/physics/convex_hull.h"

namespace engine {
namespace {

constexpr int LEAF_SIZE = 4;

bool HasArea(const Triangle& triangle) {
    const float squared = triangle.Facing().LengthSquared();
    // Comparisons with NaN are false, so triangles with broken corners fail here along with flat
    // and overflowing ones.
    return squared > 1e-30f && squared < INFINITE;
}

Vector3 Center(const Triangle& t) {
    return (t.a + t.b + t.c) / 3;
}

std::vector<Triangle> TrianglesOf(const Mesh& mesh) {
    const auto& vertices = mesh.Vertices();
    std::vector<Triangle> triangles;
    for (int part = 0; part < mesh.PartCount(); ++part) {
        const auto& indices = mesh.Triangles(part);
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            // While a mesh is being refilled, its old triangles may name vertices that it has no longer.
            if (std::max({indices[i], indices[i + 1], indices[i + 2]}) >= vertices.size()) continue;
            triangles.push_back({vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]});
        }
    }
    return triangles;
}

// A ray's own view of the scene: it runs along z from the origin. Corners are brought there one by one, so
// that neighbours see a common edge alike and no ray slips between them.
class RayView {
public:
    // The direction must not be zero. Its largest component becomes z, which keeps the division
    // well away from zero. Swapping x and y for a negative z keeps the corners' turning sense, on
    // which telling front from back depends.
    RayView(Vector3 origin, Vector3 direction) : origin(origin) {
        const Vector3 size{std::fabs(direction.x), std::fabs(direction.y), std::fabs(direction.z)};
        z = size.x > size.y ? (size.x > size.z ? 0 : 2) : (size.y > size.z ? 1 : 2);
        x = (z + 1) % 3;
        y = (z + 2) % 3;
        if (direction[z] < 0) std::swap(x, y);
        stretch = 1.0f / direction[z];
        shearX = direction[x] * stretch;
        shearY = direction[y] * stretch;
    }

    // How far the triangle's front is ahead; INFINITE when the ray misses it.
    float Distance(const Triangle& t) const {
        const Vector3 a = See(t.a), b = See(t.b), c = See(t.c);
        const float u = b.x * c.y - b.y * c.x, v = c.x * a.y - c.y * a.x, w = a.x * b.y - a.y * b.x;
        // The three signs say on which side of each edge the ray passes. All must agree for a hit
        // on the front; a positive one means a miss or a back. Zero is let through, so a ray along
        // a common edge isn't lost.
        if (u > 0 || v > 0 || w > 0) return INFINITE;
        const float sum = u + v + w;
        return sum < 0 ? (u * a.z + v * b.z + w * c.z) / sum : INFINITE;
    }

private:
    Vector3 See(Vector3 corner) const {
        const Vector3 p = corner - origin;
        // Depth is divided by the direction's z, so distances count in lengths of the direction:
        // for (0, 0, -2), a corner at z = -6 from the origin is 3 ahead.
        return {p[x] - shearX * p[z], p[y] - shearY * p[z], p[z] * stretch};
    }

    Vector3 origin;
    int x, y, z;
    float shearX, shearY, stretch;
};

}  // namespace

TriangleTree::TriangleTree(std::vector<Triangle> all) : triangles(std::move(all)) {
    std::erase_if(triangles, [](const Triangle& one) { return !HasArea(one); });
    if (!triangles.empty()) Build(0, static_cast<int>(triangles.size()));
}

std::shared_ptr<const TriangleTree> TriangleTree::Of(const Mesh& mesh, bool convex) {
    struct Known {
        uint32_t version = 0;
        std::weak_ptr<const TriangleTree> tree;
    };
    // Keyed by mesh and convexity. The weak pointers keep no tree alive, and a changed version
    // leads to a new tree in the same place. The table is shared by all calls and takes no lock
    // here.
    static std::map<std::pair<uint32_t, bool>, Known> known;
    static size_t most = 0;  // before those that nobody uses any more are forgotten

    const auto place = known.find({mesh.Number(), convex});
    if (place != known.end() && place->second.version == mesh.Version()) {
        if (auto tree = place->second.tree.lock()) return tree;
    }
    if (known.size() >= most) {
        std::erase_if(known, [](const auto& one) { return one.second.tree.expired(); });
        // Waiting until the table has doubled keeps sweeps rare: with 50 entries left, the next
        // comes at 200.
        most = 2 * known.size() + 100;
    }
    const auto tree =
        std::make_shared<const TriangleTree>(convex ? ConvexHull(mesh.Vertices()) : TrianglesOf(mesh));
    known[{mesh.Number(), convex}] = {mesh.Version(), tree};
    return tree;
}

// Takes its number before its children do, so the root is 0 and a child's number is always
// positive. A negative `right` can therefore mark a leaf: three triangles from position 8 are
// stored as 8 and -3.
int TriangleTree::Build(int first, int count) {
    const auto number = static_cast<int>(nodes.size());
    nodes.emplace_back();
    Bounds bounds, centers;
    for (int i = first; i < first + count; ++i) {
        for (const Vector3 corner : {triangles[i].a, triangles[i].b, triangles[i].c}) bounds.Include(corner);
        centers.Include(Center(triangles[i]));
    }
    int left = first, right = -count;
    if (count > LEAF_SIZE) {
        const Vector3 size = centers.Size();
        const int axis = size.x > size.y ? (size.x > size.z ? 0 : 2) : (size.y > size.z ? 1 : 2);
        const auto begin = triangles.begin() + first;
        // Splits by count and not by place, so neither half is empty even when all centers
        // coincide. Five triangles become two and three.
        std::nth_element(
            begin, begin + count / 2, begin + count,
            [axis](const Triangle& a, const Triangle& b) { return Center(a)[axis] < Center(b)[axis]; });
        left = Build(first, count / 2);
        right = Build(first + count / 2, count - count / 2);
    }
    // Written by index, since the recursion may have moved the nodes in memory.
    nodes[number] = {Padded(bounds, 0), left, right};
    return number;
}

// Right for convex shapes only, with the surface counted as inside. The check for emptiness is
// needed because all_of is true for no triangles.
bool TriangleTree::Contains(Vector3 point) const {
    return !triangles.empty() && std::all_of(triangles.begin(), triangles.end(), [&](const Triangle& one) {
        return Vector3::Dot(one.Facing(), point - one.a) <= 0;
    });
}

// `distance` brings the limit in and takes the hit out; on a miss it stays as it was and the
// result is null. Both callbacks read it by reference, so each hit narrows the rest of the search.
// The result points into this tree and lives no longer than it.
const Triangle* TriangleTree::Raycast(Vector3 origin, Vector3 direction, float& distance) const {
    const RayView view(origin, direction);
    const Triangle* nearest = nullptr;
    const Path path(origin, direction);
    Nearest(
        distance, [&](const Bounds& bounds) { return path.Enter(bounds, distance); },
        [&](const Triangle& one) {
            const float ahead = view.Distance(one);
            // A surface up to TOUCH behind the origin still counts, and is reported as distance 0.
            if (ahead == INFINITE || ahead > distance || ahead < -TOUCH) return;
            distance = std::max(ahead, 0.0f);
            nearest = &one;
        });
    return nearest;
}

}  // namespace engine
