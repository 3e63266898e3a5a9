/*
 * Makes boxes of a given size on a wall, keeps them on it and turns them into records.
 * GenerateShape() attaches the box to its wall before the mesh and the node are made, then has the
 * wall take it. The usual height in m_height follows from the box's own height and goes into the
 * record with the face of the wall.
 */
#include "app/home/objects/vexa_wall_cube_entity.h"

#include "app/home/objects/mounting_height.h"
#include "app/home/records/object_data.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/scene_events.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/ui/events/bar_events.h"

namespace app {

void VexaWallCubeEntity::SetWallAssetType(WallAssetTypes newWallAssetType) {
    m_wallAssetTypeSelected = newWallAssetType;
    // The absolute value keeps the result positive for boxes taller than the decoration height.
    // With that at 1.9, a box of 0.5 gives 1.4 and one of 2.4 gives 0.5.
    m_height = std::fabs(MountingHeight::GetDecorationHeight() - GetHeight());
}

std::shared_ptr<Data> VexaWallCubeEntity::GetData(bool regenerate) {
    if (m_Data && !regenerate) return m_Data;
    auto data = std::make_shared<VexaWallDataObject>();
    data->id = "Scalable_WallCube_v_" + std::to_string(Id().Key());
    data->vexaType = "VexaWallCubeEntity";
    data->position = Pose().Position();
    data->rotation = Pose().Rotation();
    data->materialReference = materialReference;
    data->vexaData = dataProviderRef;
    data->isFrontFace = isInFrontFaceOfWall;
    data->wallHeight = m_height;
    data->shapeData = std::make_shared<CubeWallData>();
    data->shapeData->dimensions = size;
    data->shapeData->height = m_height;
    data->shapeData->isFrontFace = isInFrontFaceOfWall;
    m_Data = data;
    return data;
}

void VexaWallCubeEntity::RelocateNode() {
    WallObjectEntity::RelocateNode();
    // A hidden box has left its wall and must stay off it until ShowMe(), so only an active one is
    // added again.
    if (Owner().IsActiveSelf()) m_attachedWall->GetWallAssets().AddObjectToWall(*this);
}

void VexaWallCubeEntity::OnDestroyed() {
    if (engine::Scene::IsQuitting()) return;
    SceneEvents::Trigger_AssetDeleted(engine::Ref<Entity>(*this));
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

VexaWallCubeEntity& GenerateWallCubeAction::GenerateShape() const {
    engine::SceneObject& container =
        engine::Scene::Create("WallCubeContainer", &WorldManager::Instance()->GetRoot());
    container.SetLayer(engine::Layers::Index("WallAsset"));
    container.pose.SetLocalPose(positionInWall, finalRotation, engine::Vector3::One());
    auto& box = container.Add<VexaWallCubeEntity>();
    SceneEvents::Trigger_EntityMade(box);
    box.dataProviderRef = vexaData;
    box.AttachTo(wallToBeAttached);
    engine::SceneObject& mesh = box.MakeMesh(container, dimensions, true);
    box.SetMeshObject(mesh, *mesh.Get<engine::MeshCollider>());
    // This comes after MakeMesh(), the one call that is given the dimensions, because m_height is
    // worked out from the box's height.
    box.SetWallAssetType(WallAssetTypes::otros);
    wallToBeAttached.GetWallAssets().AddObjectToWall(box);
    box.InitialiseNode("WallObject3dNode", SceneNodeType::WallObject);
    return box;
}

}  // namespace app
