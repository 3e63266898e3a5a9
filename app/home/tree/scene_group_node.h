// A node with others below it, in the order in which they came.
#pragma once

#include <vector>

#include "app/home/records/records_fwd.h"
#include "app/home/tree/scene_node.h"

namespace app {

class SceneGroupNode : public SceneNode {
public:
    using SceneNode::SceneNode;

    const std::vector<std::shared_ptr<SceneNode>>& Children() const { return _children; }
    // Adopts the node: it leaves the group it is in and becomes the last one here. Its scene object comes
    // along and stays where it is in the world.
    void AddSceneNode(const std::shared_ptr<SceneNode>& node);
    // Makes a group within this one.
    template <class Group = SceneGroupNode>
    std::shared_ptr<Group> AddGroup(std::string name) {
        auto group = std::make_shared<Group>(std::move(name), SceneNodeType::Group);
        group->InstantiateNode();
        AddSceneNode(group);
        return group;
    }
    void CleanNode() override;

    // --- What belongs here but isn't shown ---
    // Stored records that are still to be built, or can't be: the catalogue may lack a product for a while.
    // Whoever saves what is here saves these as they are.
    const std::vector<std::shared_ptr<Data>>& GetUnbuilt() const { return _unbuilt; }
    template <class Record>
    void AddUnbuilt(const std::vector<std::shared_ptr<Record>>& records) {
        _unbuilt.insert(_unbuilt.end(), records.begin(), records.end());
    }
    void SetBuilt(const std::shared_ptr<Data>& record) { std::erase(_unbuilt, record); }

private:
    friend class SceneNode;
    std::vector<std::shared_ptr<SceneNode>> _children;
    std::vector<std::shared_ptr<Data>> _unbuilt;
};

// What a room's groups are told apart by.
#define ZELMORA_GROUP_NODE(Class)             \
    class Class : public SceneGroupNode {     \
    public:                                   \
        using SceneGroupNode::SceneGroupNode; \
    }
ZELMORA_GROUP_NODE(SceneWallGroupNode);
ZELMORA_GROUP_NODE(SceneVertexGroupNode);
ZELMORA_GROUP_NODE(SceneFloorObject3dGroupNode);
ZELMORA_GROUP_NODE(SceneWallObject3dGroupNode);
ZELMORA_GROUP_NODE(SceneLocationGroupNode);  // rooms: those of the scene, or those inside another
#undef ZELMORA_GROUP_NODE

}  // namespace app
