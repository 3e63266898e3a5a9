// All active colliders by where they are. It changes with every move and stays balanced.
#pragma once

#include <vector>

#include "engine/object/layers.h"
#include "engine/physics/bounds_tree.h"

namespace engine {

class Collider;

class ColliderTree {
public:
    struct Node {
        Bounds bounds;
        LayerMask layers = 0;  // of all colliders below
        int left = -1, right = -1;
        int parent = -1;
        int height = 0;
        Collider* collider = nullptr;  // of a leaf
    };

    // Gives the number of the leaf, which stays its own until it is removed.
    int Add(Collider& collider, const Bounds& bounds, LayerMask layer);
    void Move(int leaf, const Bounds& bounds, LayerMask layer);
    void Remove(int leaf);

    // Visits colliders whose bounds the path meets before the limit, which the visitor may lower.
    template <class Visitor>
    void Along(const Path& path, const float& limit, LayerMask layers, const Visitor& visit) const {
        if (root < 0) return;
        VisitNearest(
            nodes.data(), root, limit,
            [&](const Node& node) {
                return node.layers & layers ? path.Enter(node.bounds, limit) : INFINITE;
            },
            [&](const Node& leaf) { visit(*leaf.collider); });
    }
    template <class Visitor>
    void Within(const Bounds& area, LayerMask layers, const Visitor& visit) const {
        if (root < 0) return;
        VisitWithin(
            nodes.data(), root, area, [layers](const Node& node) { return (node.layers & layers) != 0; },
            [&](const Node& leaf) {
                visit(*leaf.collider);
                return true;
            });
    }
    template <class Visitor>
    void ForEach(const Visitor& visit) const {
        for (const Node& node : nodes) {
            if (node.collider) visit(*node.collider);
        }
    }

private:
    void Insert(int leaf);
    void Detach(int leaf);
    int NewNode();
    void Free(int node);
    void Refit(int from);  // and what changes with it above
    void Update(int node);
    int Balance(int node);

    std::vector<Node> nodes;
    std::vector<int> unused;
    int root = -1;
};

}  // namespace engine
