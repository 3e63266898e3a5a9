/*
 * Makes catalogue products on walls, either new ones or from stored records, and makes stored
 * boxes again. Both ways to a product end in Make(), which fills in the product, size, record and
 * kind before it attaches the entity and sets up its node. A new product still has to be added to
 * its wall by the caller, whereas one from a record is on its wall when the call returns.
 */
#include "app/home/objects/wall_object_3d_entity_builder.h"

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/objects/vexa_wall_cube_entity.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/records/object_data.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/scene_events.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"

namespace app {

using engine::Quaternion;
using engine::Vector3;

WallObject3dEntity& WallObject3dEntityBuilder::Make(const std::shared_ptr<ObjectJson>& objectJson,
                                                    Vector3 position, Quaternion rotation, WallEntity& wall,
                                                    const std::shared_ptr<wallDataObject>& data) {
    // The position is on the wall's face; the object's middle lies before it.
    const auto& subType = objectJson->filters.subType;
    // Only the first sub type counts, in capitals or not. The object looks into the wall, so its
    // back points into the room: a picture 40 mm wide in depth moves out by 0.02 m.
    if (!subType.empty() && LowerCase(subType.front()) == "pared")
        position += rotation.Normalized() * Vector3::Back() *
                    (objectJson->GetWidth() * WallEntity::FURNITURE_SCALE / 2);
    engine::SceneObject& object =
        engine::Scene::Create(objectJson->GetSceneName(), &WorldManager::Instance()->GetRoot());
    object.SetLayer(engine::Layers::Index("WallAsset"));
    object.pose.SetLocalPose(position, rotation, Vector3::One());
    auto& entity = object.Add<WallObject3dEntity>();
    SceneEvents::Trigger_EntityMade(entity);
    entity.m_objectJson = objectJson;
    entity.ObjectDimensions = {objectJson->GetNewLength(), objectJson->GetNewHeight(),
                               objectJson->GetWidth()};
    entity.SetData(data);
    // A cast of a null pointer gives null, so a new object without a record skips this just as a
    // record without light does.
    if (const auto* lamp = dynamic_cast<const LightWallObject3dData*>(data.get()))
        entity.SetLightData(lamp->lightData);
    // The kind's height is computed from m_objectJson and the plan's symbol is shaped by the kind,
    // so this stands after the product is set and before the node is made.
    entity.SetWallAssetType(WorldManager::ParseWallAssetType(*objectJson));
    // The node is put into the room of the attached wall, so the wall has to be known before
    // InitialiseNode().
    entity.AttachTo(wall);
    entity.InitialiseNode("WallObject3dNode", SceneNodeType::WallObject);
    entity.InitSettings();
    return entity;
}

WallObject3dEntity& WallObject3dEntityBuilder::InstantiateAsset3dEntity(
    const std::shared_ptr<ObjectJson>& objectJson, Vector3 position, Quaternion rotation, WallEntity& wall) {
    return Make(objectJson, position, rotation, wall, nullptr);
}

bool WallObject3dEntityBuilder::InstantiateWallAsset3dById(WallEntity& wall,
                                                           const std::shared_ptr<wallDataObject>& data) {
    if (auto objectJson = AssetResourceHandler::GetObjectJson(data->objectId)) {
        const Vector3 size = data->newDimensions;
        // InSize() leaves the shared product as it is, and only the local pointer changes to the
        // sized one. Stored sizes have the length in x, the height in y and the width in z.
        if (objectJson->IsScalable())
            objectJson = objectJson->InSize({.height = size.y, .length = size.x, .width = size.z});
        wall.GetWallAssets().AddObjectToWall(Make(objectJson, data->position, data->rotation, wall, data));
    } else if (const auto box = std::dynamic_pointer_cast<VexaWallDataObject>(data); box && box->shapeData) {
        // Neither the stored height nor the stored face is passed on: GenerateShape() computes the
        // height again, and the wall sets the face when it takes the box.
        VexaWallCubeEntity& made = GenerateWallCubeAction{.dimensions = box->shapeData->dimensions,
                                                          .positionInWall = box->position,
                                                          .finalRotation = box->rotation,
                                                          .wallToBeAttached = wall,
                                                          .vexaData = box->vexaData}
                                       .GenerateShape();
        // The box gets its stored id as its name, so that it can be found under the same id as
        // before.
        made.Owner().name = box->id;
        made.materialReference = box->materialReference;
    } else {
        return false;
    }
    return true;
}

}  // namespace app
