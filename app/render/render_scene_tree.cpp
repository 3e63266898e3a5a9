#include "app/render/render_scene_tree.h"

#include <algorithm>

#include "app/render/render_view.h"
#include "app/rooms/location.h"
#include "app/scene/objects/object_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/shell/wall_visibility.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/world_manager.h"

namespace app {

std::shared_ptr<RenderGroupNode> RenderSceneTreeBuilder::Build(RenderImageType imageType) {
    const SceneHierarchyIterator& scene = *WorldManager::Instance()->hierarchyIterator;
    RenderSceneTreeBuilder tree;
    tree.CreateCameraNode(imageType);
    for (const Location& room : scene.GetLocations()) tree.AttachToRootNode(room.GetRenderLocation());
    tree.WithObjects(scene.GetAllFloorAssets());
    tree.WithWalls();
    tree.WithObjects(scene.GetAllWallAssets());
    tree.WithObjects(scene.GetAllFloorAssetsWithoutLocation());
    return tree._rootNode;
}

void RenderSceneTreeBuilder::CreateCameraNode(RenderImageType imageType) {
    const auto node = SceneCameraManager::mainCamera->Get<SceneCameraManager>()->GetRenderCameraData();
    const bool isPanorama = imageType == RenderImageType::image360;
    node->lens = isPanorama ? "Spherical" : "Pinhole";
    if (isPanorama) node->transform.rotationAngles = {};
    AttachToRootNode(node);
}

void RenderSceneTreeBuilder::WithWalls() {
    for (WallEntity& wall : WorldManager::Instance()->hierarchyIterator->GetWalls()) {
        if (wall.GetWallVisibility().GetIsHideWall() || !wall.Owner().IsActive()) continue;
        AttachToRootNode(wall.GetRenderWallData());
    }
}

template <class Entities>
void RenderSceneTreeBuilder::WithObjects(const Entities& objects) {
    for (const ObjectEntity& object : objects) AttachToRootNode(object.GetRenderAssetData());
}

void RenderSceneTreeBuilder::AttachToRootNode(std::shared_ptr<RenderNodeBase> node) {
    Take(node);
    _rootNode->AddNode(std::move(node));
}

void RenderSceneTreeBuilder::Take(std::shared_ptr<RenderNodeBase>& node) {
    node->nodeId = ++lastNodeId;
    if (auto* group = dynamic_cast<RenderGroupNode*>(node.get())) {
        for (auto& child : group->children) Take(child);
        return;
    }
    const std::string id = node->GetObjectId();
    if (id.empty()) return;
    auto& known = originals[id];
    const auto original =
        std::find_if(known.begin(), known.end(), [&](const auto& one) { return node->Equals(*one); });
    if (original == known.end()) {
        known.push_back(node);
    } else {
        node = node->CopyNode(**original);
    }
}

}  // namespace app
