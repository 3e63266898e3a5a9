// The home as one tree of nodes: the camera, then every room, what stands on its floor, its walls and what
// hangs there, and at last what stands outside.
#pragma once

#include <unordered_map>

#include "app/home/render_nodes/render_node.h"
#include "app/net/records/render_button_json.h"
#include "engine/time/routine.h"

namespace app {

class Entity;
class Location;
class ObjectEntity;
class WallEntity;

struct RenderSceneTree {
    std::shared_ptr<RenderGroupNode> root;

    ZELMORA_RECORD(RenderSceneTree, root)
};

class RenderSceneTreeBuilder {
public:
    // All of it, whatever the view shows, over as many frames as a large home needs.
    static engine::Routine Build(std::shared_ptr<RenderGroupNode>& tree);
    // As it is seen now: from above, people look into the rooms, so that their ceilings and cornices are left
    // out, and the walls that the view looks through. A panorama is seen from the camera's place in every
    // direction.
    static std::shared_ptr<RenderGroupNode> BuildView(RenderImageType imageType);

private:
    explicit RenderSceneTreeBuilder(bool isView) : isView(isView) {}
    void CreateCameraNode(RenderImageType imageType);
    // All that has a node, in the tree's order.
    static std::vector<engine::Ref<Entity>> Everything();
    void With(Entity& entity);
    void WithRoom(const Location& room);
    void WithWall(const WallEntity& wall);
    void WithObject(const ObjectEntity& object);

    bool LooksOver(float height) const;
    bool LooksThrough(const WallEntity& wall) const;
    void AttachToRootNode(std::shared_ptr<RenderNodeBase> node);
    // Gives it and all below it their numbers, and puts instances where something is repeated.
    void Take(std::shared_ptr<RenderNodeBase>& node);

    bool isView;
    std::shared_ptr<RenderGroupNode> _rootNode = std::make_shared<RenderGroupNode>("Root");
    int32_t lastNodeId = 0;
    std::unordered_map<std::string, std::vector<std::shared_ptr<RenderNodeBase>>> originals;  // by object id
};

}  // namespace app
