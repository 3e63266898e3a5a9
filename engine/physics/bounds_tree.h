// How a binary tree of bounding boxes is searched; colliders and the triangles of a mesh stand in such trees.
// A node has `bounds`, and either two children, `left` and `right`, or, with a negative `right`, -right items
// from number `left` on. No tree is deeper than MAX_DEPTH.
#pragma once

#include <cstdint>

#include "engine/math/shapes.h"

namespace engine {

inline constexpr int MAX_DEPTH = 64;

// Boxes in a tree are larger than their content by more than a search can lose by rounding.
inline Bounds Padded(const Bounds& bounds, float least) {
    const Vector3 size = Vector3::Max(bounds.max, -bounds.min);
    const float pad =
        least + 1e-6f * std::max(std::fabs(size.x), std::max(std::fabs(size.y), std::fabs(size.z)));
    return {bounds.min - Vector3{pad, pad, pad}, bounds.max + Vector3{pad, pad, pad}};
}

// The way of a point, or of a box with half the size `reach`, through a tree.
class Path {
public:
    Path(Vector3 origin, Vector3 direction, Vector3 reach = {})
        : origin(origin),
          inverse{Inverse(direction.x), Inverse(direction.y), Inverse(direction.z)},
          reach(reach) {}

    // How far along the way the box begins; INFINITE when it doesn't before the limit.
    float Enter(const Bounds& box, float limit) const {
        const Vector3 a = Vector3::Scale(box.min - reach - origin, inverse);
        const Vector3 b = Vector3::Scale(box.max + reach - origin, inverse);
        const Vector3 first = Vector3::Min(a, b), last = Vector3::Max(a, b);
        const float enter = std::max(std::max(first.x, first.y), std::max(first.z, 0.0f));
        const float leave = std::min(std::min(last.x, last.y), std::min(last.z, limit));
        return enter <= leave ? enter : INFINITE;
    }

private:
    // Finite, so that nothing turns into a zero times infinity.
    static float Inverse(float speed) { return 1.0f / (std::fabs(speed) > 1e-18f ? speed : 1e-18f); }

    Vector3 origin, inverse, reach;
};

// Nearest nodes first: `measure` gives a distance that nothing in a node falls short of, or INFINITE to leave
// the node out. The visitor gets a leaf and may lower the limit.
template <class Node, class Measure, class Visitor>
void VisitNearest(const Node* nodes, int root, const float& limit, const Measure& measure,
                  const Visitor& visit) {
    struct Waiting {
        int node;
        float distance;
    } stack[MAX_DEPTH + 1];
    int waiting = 0;
    stack[waiting++] = {root, measure(nodes[root])};
    while (waiting > 0) {
        Waiting next = stack[--waiting];
        while (next.distance <= limit && next.distance != INFINITE) {
            const Node& node = nodes[next.node];
            if (node.right < 0) {
                visit(node);
                break;
            }
            Waiting near{node.left, measure(nodes[node.left])}, far{node.right, measure(nodes[node.right])};
            if (far.distance < near.distance) std::swap(near, far);
            if (far.distance != INFINITE) stack[waiting++] = far;
            next = near;
        }
    }
}

// False from the visitor ends the search.
template <class Node, class Filter, class Visitor>
void VisitWithin(const Node* nodes, int root, const Bounds& area, const Filter& admits,
                 const Visitor& visit) {
    int stack[MAX_DEPTH + 1];
    int waiting = 0;
    stack[waiting++] = root;
    while (waiting > 0) {
        const Node& node = nodes[stack[--waiting]];
        if (!node.bounds.Intersects(area) || !admits(node)) continue;
        if (node.right < 0) {
            if (!visit(node)) return;
        } else {
            stack[waiting++] = node.right;
            stack[waiting++] = node.left;
        }
    }
}

}  // namespace engine
