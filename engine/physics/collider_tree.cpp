/*
 * Keeps colliders as leaves of a binary tree whose inner nodes enclose what lies below them, so
 * that searches can skip whole branches. Nodes lie in one array and refer to each other by index;
 * freed places are used again. Insert and Detach change the links at one place and then call
 * Refit, which climbs towards the root, balancing and renewing bounds, layers and heights. Inner
 * nodes have two children, a leaf has none and height 0.
 */
#include "engine/physics/collider_tree.h"

namespace engine {
namespace {

// Half the surface: how likely a search is to come by.
float Cost(const Bounds& bounds) {
    const Vector3 size = bounds.max - bounds.min;
    return size.x * size.y + size.y * size.z + size.z * size.x;
}

Bounds Union(const Bounds& a, const Bounds& b) {
    return {Vector3::Min(a.min, b.min), Vector3::Max(a.max, b.max)};
}

bool Encloses(const Bounds& outer, const Bounds& inner) {
    return outer.Contains(inner.min) && outer.Contains(inner.max);
}

}  // namespace

int ColliderTree::Add(Collider& collider, const Bounds& bounds, LayerMask layer) {
    const int leaf = NewNode();
    nodes[leaf].bounds = bounds;
    nodes[leaf].layers = layer;
    nodes[leaf].collider = &collider;
    Insert(leaf);
    return leaf;
}

// Only a leaf that leaves its parent's bounds is taken out and put in again. Its index stays the
// same, as Detach frees just the pair above it. A lone leaf has parent -1, for which Refit does
// nothing.
void ColliderTree::Move(int leaf, const Bounds& bounds, LayerMask layer) {
    const int parent = nodes[leaf].parent;
    // A short way within the neighbourhood needs no other place in the tree.
    const bool stays = parent < 0 || Encloses(nodes[parent].bounds, bounds);
    if (!stays) Detach(leaf);
    nodes[leaf].bounds = bounds;
    nodes[leaf].layers = layer;
    if (stays) {
        Refit(parent);
    } else {
        Insert(leaf);
    }
}

void ColliderTree::Remove(int leaf) {
    Detach(leaf);
    Free(leaf);
}

void ColliderTree::Insert(int leaf) {
    if (root < 0) {
        root = leaf;
        nodes[leaf].parent = -1;
        return;
    }
    const Bounds bounds = nodes[leaf].bounds;
    // Down to where a new pair costs least; a child that must grow makes all above it grow too.
    int sibling = root;
    while (nodes[sibling].right >= 0) {
        const Node& node = nodes[sibling];
        const float together = Cost(Union(node.bounds, bounds));
        // With a cost of 10 here and 12 for the union, growth is 2. A leaf child whose union costs
        // 7 then counts 9, an inner child that grows from 8 to 9 counts 3, and the walk goes down
        // to the inner one.
        const float growth = together - Cost(node.bounds);
        const auto below = [&](int child) {
            const Node& one = nodes[child];
            const float joined = Cost(Union(one.bounds, bounds));
            return growth + (one.right < 0 ? joined : joined - Cost(one.bounds));
        };
        const float left = below(node.left), right = below(node.right);
        if (together < left && together < right) break;
        sibling = left < right ? node.left : node.right;
    }
    // NewNode may move the array, so nodes are reached by index from here on, not by reference.
    const int pair = NewNode();
    const int above = nodes[sibling].parent;
    nodes[pair].parent = above;
    nodes[pair].left = sibling;
    nodes[pair].right = leaf;
    nodes[sibling].parent = nodes[leaf].parent = pair;
    if (above < 0) {
        root = pair;
    } else {
        (nodes[above].left == sibling ? nodes[above].left : nodes[above].right) = pair;
    }
    Refit(pair);
}

void ColliderTree::Detach(int leaf) {
    const int pair = nodes[leaf].parent;
    if (pair < 0) {
        root = -1;
        return;
    }
    const int sibling = nodes[pair].left == leaf ? nodes[pair].right : nodes[pair].left;
    const int above = nodes[pair].parent;
    nodes[sibling].parent = above;
    if (above < 0) {
        root = sibling;
    } else {
        (nodes[above].left == pair ? nodes[above].left : nodes[above].right) = sibling;
    }
    Free(pair);
    Refit(above);
}

int ColliderTree::NewNode() {
    if (unused.empty()) {
        nodes.emplace_back();
        return static_cast<int>(nodes.size()) - 1;
    }
    const int node = unused.back();
    unused.pop_back();
    nodes[node] = {};
    return node;
}

void ColliderTree::Free(int node) {
    // ForEach tells leaves in use by this pointer, so a freed one must not keep it.
    nodes[node].collider = nullptr;
    unused.push_back(node);
}

// Compares what stands at a place in the tree before and after, since Balance may put another node
// there. If height, layers and bounds are the same, nothing above can differ and the climb ends. A
// fresh pair still has height 0 and gets at least 1, so it never counts as unchanged.
void ColliderTree::Refit(int node) {
    while (node >= 0) {
        const Node before = nodes[node];
        node = Balance(node);
        Update(node);
        const Node& now = nodes[node];
        const bool isAsBefore = now.height == before.height && now.layers == before.layers &&
                                Encloses(now.bounds, before.bounds) && Encloses(before.bounds, now.bounds);
        if (isAsBefore) return;
        node = now.parent;
    }
}

void ColliderTree::Update(int number) {
    Node& node = nodes[number];
    const Node &left = nodes[node.left], &right = nodes[node.right];
    node.bounds = Union(left.bounds, right.bounds);
    node.layers = left.layers | right.layers;
    node.height = 1 + std::max(left.height, right.height);
}

// Lifts the taller child over its parent when the other side is lower by more than one. Gives the upper node.
int ColliderTree::Balance(int number) {
    const int left = nodes[number].left, right = nodes[number].right;
    const int lean = nodes[right].height - nodes[left].height;
    if (lean >= -1 && lean <= 1) return number;
    const int lifted = lean > 0 ? right : left;
    // A lean of two or more means that the lifted node has a height of at least 2, and so children
    // of its own.
    const int first = nodes[lifted].left, second = nodes[lifted].right;
    // Take height 0 on the left and 2 on the right, whose children have 1 and 0. The one with 1
    // stays, the one with 0 moves, and the place goes from height 3 to 2. The order of children
    // means nothing, so one lift does for either side.
    const int stays = nodes[first].height > nodes[second].height ? first : second;
    const int moves = stays == first ? second : first;

    const int above = nodes[number].parent;
    nodes[lifted].parent = above;
    if (above < 0) {
        root = lifted;
    } else {
        (nodes[above].left == number ? nodes[above].left : nodes[above].right) = lifted;
    }
    nodes[lifted].left = number;
    nodes[lifted].right = stays;
    nodes[number].parent = lifted;
    (lean > 0 ? nodes[number].right : nodes[number].left) = moves;
    nodes[moves].parent = number;
    // The lower node comes first, because Refit then updates the lifted one from it.
    Update(number);
    return lifted;
}

}  // namespace engine
