#include "app/view/render_scene_tree.h"

#include <algorithm>

#include "app/home/objects/wall_object_entity.h"
#include "app/home/render_nodes/render_view.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/world_manager.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/view/scenery.h"

namespace app {

static const SceneHierarchyIterator& Home() {
    return *WorldManager::Instance()->hierarchyIterator;
}

engine::Routine RenderSceneTreeBuilder::Build(std::shared_ptr<RenderGroupNode>& tree) {
    RenderSceneTreeBuilder builder(false);
    builder.CreateCameraNode(RenderImageType::imageView);
    for (const Part part : PARTS) {
        (builder.*part)();
        co_await engine::NextFrame();
    }
    tree = builder._rootNode;
}

std::shared_ptr<RenderGroupNode> RenderSceneTreeBuilder::BuildView(RenderImageType imageType) {
    RenderSceneTreeBuilder builder(true);
    builder.CreateCameraNode(imageType);
    for (const Part part : PARTS) (builder.*part)();
    return builder._rootNode;
}

void RenderSceneTreeBuilder::CreateCameraNode(RenderImageType imageType) {
    const auto node = SceneCameraManager::mainCamera->Get<SceneCameraManager>()->GetRenderCameraData();
    const bool isPanorama = imageType == RenderImageType::image360;
    node->lens = isPanorama ? "Spherical" : "Pinhole";
    if (isPanorama) node->transform.rotationAngles = {};
    AttachToRootNode(node);
}

void RenderSceneTreeBuilder::WithLocations() {
    const float eye = SceneCameraManager::mainCamera->pose.Position().y;
    for (const Location& room : Home().GetLocations()) {
        const bool looksInto = isView && eye > room.Height;
        AttachToRootNode(room.GetRenderLocation(!looksInto));
    }
}

bool RenderSceneTreeBuilder::LooksThrough(const WallEntity& wall) const {
    return isView && wall.GetWallVisibility().m_isWallTransparent;
}

void RenderSceneTreeBuilder::WithFloorObjects() {
    WithObjects(Home().GetAllFloorAssets());
}

void RenderSceneTreeBuilder::WithOtherObjects() {
    WithObjects(Home().GetAllWallAssets());
    WithObjects(Home().GetAllFloorAssetsWithoutLocation());
}

void RenderSceneTreeBuilder::WithWalls() {
    const bool withCornices =
        !isView || !Scenery::Instance().m_wallTransparencyController->AreCornicesHidden();
    for (const WallEntity& wall : Home().GetWalls()) {
        if (wall.GetWallVisibility().GetIsHideWall() || !wall.Owner().IsActive() || LooksThrough(wall))
            continue;
        AttachToRootNode(wall.GetRenderWallData(withCornices));
    }
}

template <class Entities>
void RenderSceneTreeBuilder::WithObjects(const Entities& objects) {
    for (const ObjectEntity& object : objects) {
        if (!object.IsActive()) continue;  // it hangs on a hidden wall
        const auto* hung = dynamic_cast<const WallObjectEntity*>(&object);
        if (hung && hung->m_attachedWall && LooksThrough(*hung->m_attachedWall)) continue;
        AttachToRootNode(object.GetRenderAssetData());
    }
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
