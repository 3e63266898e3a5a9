/*
 * Walks the tree without recursion, on a stack of groups that each remember their next child.
 */
#include "app/home/tree/entity_walk.h"

namespace app {

NodeCursor::NodeCursor(std::shared_ptr<const SceneGroupNode> start, Enters enters) : enters(enters) {
    levels.push_back({std::move(start)});
}

const SceneNode* NodeCursor::Next() {
    while (!levels.empty()) {
        Level& level = levels.back();
        if (level.next >= level.group->Children().size()) {
            levels.pop_back();
            continue;
        }
        const auto& node = level.group->Children()[level.next++];
        // The push may move the stack's items, so `level` must not be used after it.
        if (enters && enters(*node)) levels.push_back({std::static_pointer_cast<const SceneGroupNode>(node)});
        return node.get();
    }
    return nullptr;
}

}  // namespace app
