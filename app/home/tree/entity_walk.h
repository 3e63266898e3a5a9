// Goes over the entities of one kind below a node of the scene tree:
//     for (WallEntity& wall : room.GetSceneNode().Walls()) wall.ReBuildWall();
// The walk reads the tree while you go, as it is then. Whoever moves, parks or destroys entities on the way goes
// over ToList() instead.
#pragma once

#include <vector>

#include "app/home/tree/scene_group_node.h"

namespace app {

// Visits nodes depth first, each before those below it.
class NodeCursor {
public:
    using Enters = bool (*)(const SceneNode& node);

    // Over the children of `start`, and over those of every group below that `enters` accepts; null: of none.
    NodeCursor(std::shared_ptr<const SceneGroupNode> start, Enters enters);
    const SceneNode* Next();  // null at the end

private:
    struct Level {
        std::shared_ptr<const SceneGroupNode> group;
        size_t next = 0;
    };
    std::vector<Level> levels;
    Enters enters;
};

template <class T>
class EntityWalk {
public:
    // The entity of a node if it is one of those wanted and still exists, else null.
    using Picks = T* (*)(const SceneNode& node);

    EntityWalk(std::shared_ptr<const SceneGroupNode> start, NodeCursor::Enters enters, Picks picks)
        : start(std::move(start)), enters(enters), picks(picks) {}

    struct End {};
    class Iterator {
    public:
        Iterator(NodeCursor cursor, Picks picks) : cursor(std::move(cursor)), picks(picks) { ++*this; }
        T& operator*() const { return *entity; }
        Iterator& operator++() {
            const SceneNode* node = nullptr;
            do {
                node = cursor.Next();
                entity = node ? picks(*node) : nullptr;
            } while (node && !entity);
            return *this;
        }
        bool operator!=(End) const { return entity != nullptr; }

    private:
        NodeCursor cursor;
        Picks picks;
        T* entity = nullptr;
    };
    Iterator begin() const { return {NodeCursor(start, enters), picks}; }
    End end() const { return {}; }

    bool IsEmpty() const { return !(begin() != end()); }
    int Count() const {
        int count = 0;
        for (Iterator one = begin(); one != end(); ++one) ++count;
        return count;
    }
    std::vector<engine::Ref<T>> ToList() const {
        std::vector<engine::Ref<T>> list;
        for (T& one : *this) list.push_back(one);
        return list;
    }

private:
    std::shared_ptr<const SceneGroupNode> start;
    NodeCursor::Enters enters;
    Picks picks;
};

}  // namespace app
