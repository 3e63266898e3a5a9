/*
 * Turns the home's entities into a tree of render nodes, either the whole home spread over frames
 * or at once as the current view shows it. Both ways use a fresh builder, put the camera first and
 * then pass one ordered list of entities through With, which picks a handler by type. The handlers
 * attach their nodes to the root by way of Take, which numbers them and replaces repeated ones, so
 * the order of attaching decides both the ids and which node counts as the original.
 */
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
#include "engine/io/record_description.h"

namespace app {

static constexpr size_t NODES_PER_FRAME = 400;

static const SceneHierarchyIterator& Home() {
    return *WorldManager::Instance()->hierarchyIterator;
}

std::vector<engine::Ref<Entity>> RenderSceneTreeBuilder::Everything() {
    std::vector<engine::Ref<Entity>> all;
    const auto add = [&](const auto& entities) {
        for (auto& entity : entities) all.push_back(entity);
    };
    add(Home().GetLocations());
    add(Home().GetAllFloorAssets());
    add(Home().GetWalls());
    add(Home().GetAllWallAssets());
    add(Home().GetAllFloorAssetsWithoutLocation());
    return all;
}

// The caller's tree is assigned only after the last entity, so it keeps its old value while frames
// pass and also when an entity throws. The reference must stay valid until the routine ends.
engine::Routine RenderSceneTreeBuilder::Build(std::shared_ptr<RenderGroupNode>& tree) {
    RenderSceneTreeBuilder builder(false);
    builder.CreateCameraNode(RenderImageType::imageView);
    const auto everything = Everything();
    for (size_t i = 0; i < everything.size(); ++i) {
        builder.With(*everything[i]);  // throws if another home has taken its place meanwhile
        // The first pause comes right after entity 0, the next after 400, 800 and so on: 900
        // entities take three pauses.
        if (i % NODES_PER_FRAME == 0) co_await engine::NextFrame();
    }
    tree = builder._rootNode;
}

std::shared_ptr<RenderGroupNode> RenderSceneTreeBuilder::BuildView(RenderImageType imageType) {
    RenderSceneTreeBuilder builder(true);
    builder.CreateCameraNode(imageType);
    for (const auto& entity : Everything()) builder.With(*entity);
    return builder._rootNode;
}

void RenderSceneTreeBuilder::CreateCameraNode(RenderImageType imageType) {
    const auto node = SceneCameraManager::mainCamera->Get<SceneCameraManager>()->GetRenderCameraData();
    const bool isPanorama = imageType == RenderImageType::image360;
    node->lens = isPanorama ? "Spherical" : "Pinhole";
    if (isPanorama) node->transform.rotationAngles = {};
    AttachToRootNode(node);
}

// False in a full build, whatever the camera does. In a view, a camera exactly at the height
// doesn't yet look over it.
bool RenderSceneTreeBuilder::LooksOver(float height) const {
    return isView && SceneCameraManager::mainCamera->pose.Position().y > height;
}

bool RenderSceneTreeBuilder::LooksThrough(const WallEntity& wall) const {
    return isView && wall.GetWallVisibility().m_isWallTransparent;
}

void RenderSceneTreeBuilder::With(Entity& entity) {
    if (const auto* room = dynamic_cast<Location*>(&entity)) {
        WithRoom(*room);
    } else if (const auto* wall = dynamic_cast<WallEntity*>(&entity)) {
        WithWall(*wall);
    } else {
        // This casts to a reference, so an entity that is neither room, wall nor object throws
        // std::bad_cast instead of being left out silently.
        WithObject(dynamic_cast<ObjectEntity&>(entity));
    }
}

void RenderSceneTreeBuilder::WithRoom(const Location& room) {
    AttachToRootNode(room.GetRenderLocation(!LooksOver(room.Height)));
}

void RenderSceneTreeBuilder::WithWall(const WallEntity& wall) {
    if (wall.GetWallVisibility().GetIsHideWall() || !wall.Owner().IsActive() || LooksThrough(wall)) return;
    // Cornices are hollow, as one would see without the ceiling.
    const bool withCornices =
        !isView ||
        !(LooksOver(wall.height) || Scenery::Instance().m_wallTransparencyController->AreCornicesHidden());
    AttachToRootNode(wall.GetRenderWallData(withCornices));
}

void RenderSceneTreeBuilder::WithObject(const ObjectEntity& object) {
    if (!object.IsActive()) return;  // it hangs on a hidden wall
    const auto* hung = dynamic_cast<const WallObjectEntity*>(&object);
    if (hung && hung->m_attachedWall && LooksThrough(*hung->m_attachedWall)) return;
    AttachToRootNode(object.GetRenderAssetData());
}

// Take comes first because it may put another node in place of this one, and the tree must get
// that one.
void RenderSceneTreeBuilder::AttachToRootNode(std::shared_ptr<RenderNodeBase> node) {
    Take(node);
    _rootNode->AddNode(std::move(node));
}

void RenderSceneTreeBuilder::Take(std::shared_ptr<RenderNodeBase>& node) {
    // A group is numbered before its children: after 4, a group gets 5 and its two plain children
    // 6 and 7. The root never passes through here.
    node->nodeId = ++lastNodeId;
    if (auto* group = dynamic_cast<RenderGroupNode*>(node.get())) {
        for (auto& child : group->children) Take(child);
        return;
    }
    const std::string id = node->GetObjectId();
    if (id.empty()) return;
    auto& known = originals[id];
    // One id can have several originals, since nodes with the same id may still differ.
    const auto original =
        std::find_if(known.begin(), known.end(), [&](const auto& one) { return node->Equals(*one); });
    if (original == known.end()) {
        known.push_back(node);
    } else {
        // `node` is a reference, so this changes the entry in the group's own children, or what
        // AttachToRootNode is about to add.
        node = node->CopyNode(**original);
    }
}

}  // namespace app
