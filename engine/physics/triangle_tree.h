// The triangles of a mesh, ordered for quick searches. Made once for all colliders with that mesh.
#pragma once

#include <memory>
#include <vector>

#include "engine/physics/bounds_tree.h"
#include "engine/physics/geometry.h"

namespace engine {

class Mesh;

class TriangleTree {
public:
    explicit TriangleTree(std::vector<Triangle> all);  // those without an area are left out

    // Of the mesh or of the hull around it; kept as long as somebody uses it.
    static std::shared_ptr<const TriangleTree> Of(const Mesh& mesh, bool convex);

    const std::vector<Triangle>& Triangles() const { return triangles; }
    // For a hull: whether the point lies inside.
    bool Contains(Vector3 point) const;

    // The first triangle whose front the ray meets. The direction may have any length; the distance is in its
    // units.
    const Triangle* Raycast(Vector3 origin, Vector3 direction, float& distance) const;

    // False from the visitor ends the search.
    template <class Visitor>
    void Within(const Bounds& area, const Visitor& visit) const {
        if (nodes.empty()) return;
        VisitWithin(nodes.data(), 0, area, ALL, [&](const Node& leaf) {
            for (int i = leaf.left, end = leaf.left - leaf.right; i < end; ++i) {
                if (!visit(triangles[i])) return false;
            }
            return true;
        });
    }
    // Nearest first, by a distance that no triangle within the bounds falls short of. The visitor may lower
    // the limit.
    template <class Measure, class Visitor>
    void Nearest(const float& limit, const Measure& measure, const Visitor& visit) const {
        if (nodes.empty()) return;
        VisitNearest(
            nodes.data(), 0, limit, [&](const Node& node) { return measure(node.bounds); },
            [&](const Node& leaf) {
                for (int i = leaf.left, end = leaf.left - leaf.right; i < end; ++i) visit(triangles[i]);
            });
    }

private:
    struct Node {
        Bounds bounds;
        int left, right;
    };
    static constexpr auto ALL = [](const Node&) { return true; };
    int Build(int first, int count);

    std::vector<Triangle> triangles;
    std::vector<Node> nodes;
};

}  // namespace engine
