// The home as one tree of nodes: the camera, then every room, what stands on its floor, its walls and what
// hangs there, and at last what stands outside.
#pragma once

#include <unordered_map>

#include "app/render/render_button_json.h"
#include "app/render/render_node.h"

namespace app {

struct RenderSceneTree {
    std::shared_ptr<RenderGroupNode> root;

    ZELMORA_RECORD(RenderSceneTree, root)
};

class RenderSceneTreeBuilder {
public:
    // As it stands now. A panorama is seen from the camera's place in every direction.
    static std::shared_ptr<RenderGroupNode> Build(RenderImageType imageType);

private:
    void CreateCameraNode(RenderImageType imageType);
    void WithWalls();
    template <class Entities>
    void WithObjects(const Entities& objects);
    void AttachToRootNode(std::shared_ptr<RenderNodeBase> node);
    // Gives it and all below it their numbers, and puts instances where something is repeated.
    void Take(std::shared_ptr<RenderNodeBase>& node);

    std::shared_ptr<RenderGroupNode> _rootNode = std::make_shared<RenderGroupNode>("Root");
    int32_t lastNodeId = 0;
    std::unordered_map<std::string, std::vector<std::shared_ptr<RenderNodeBase>>> originals;  // by object id
};

}  // namespace app
