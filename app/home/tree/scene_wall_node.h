// The node of a wall, with its baseboards and ceiling cornices below it.
#pragma once

#include "app/home/tree/scene_group_node.h"

namespace app {

class SceneWallNode : public SceneGroupNode {
public:
    using SceneGroupNode::SceneGroupNode;

    void CreateMoldingStructure();  // once, before the first moulding
    void CreateMolding(const std::shared_ptr<SceneNode>& molding);

private:
    std::shared_ptr<SceneGroupNode> _moldingsGroupNode;
};

}  // namespace app
