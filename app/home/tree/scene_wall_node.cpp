/*
 * Keeps a wall's mouldings in one group below its node; CreateMolding() relies on
 * CreateMoldingStructure() having made it.
 */
#include "app/home/tree/scene_wall_node.h"

namespace app {

void SceneWallNode::CreateMoldingStructure() {
    _moldingsGroupNode = AddGroup("Moldings Group Node");
}

void SceneWallNode::CreateMolding(const std::shared_ptr<SceneNode>& molding) {
    _moldingsGroupNode->AddSceneNode(molding);
}

}  // namespace app
