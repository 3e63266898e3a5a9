/*
 * Turns products and stored records into objects below the world's root. Both public ways of
 * making one go through Make, which sets the product and the record before the node and the
 * settings are initialised. InstantiateOverFrames spreads a long list over several frames, so that
 * opening a home doesn't stall.
 */
#include "app/home/objects/object_3d_entity_builder.h"

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/records/object_data.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/scene_events.h"
#include "app/home/world_manager.h"
#include "app/ui/events/bar_events.h"

namespace app {

static constexpr size_t OBJECTS_PER_FRAME = 10;

Object3dEntity& Object3dEntityBuilder::Make(const std::shared_ptr<ObjectJson>& objectJson,
                                            engine::Vector3 position, engine::Quaternion rotation,
                                            const std::shared_ptr<Object3dData>& data) {
    engine::SceneObject& object =
        engine::Scene::Create(objectJson->GetSceneName(), &WorldManager::Instance()->GetRoot());
    object.SetLayer(engine::Layers::Index("Asset"));
    object.pose.SetLocalPose(position, rotation, engine::Vector3::One());
    auto& entity = object.Add<Object3dEntity>();
    // Listeners receive the entity before its product and record are set. They mustn't call GetId
    // here, which reads the product.
    SceneEvents::Trigger_EntityMade(entity);
    entity.m_objectJson = objectJson;
    entity.SetData(data);
    // For a new product the data is null, and the cast then gives null too, so only stored lamps
    // bring light settings along.
    if (const auto* lamp = dynamic_cast<const LightObject3dData*>(data.get()))
        entity.SetLightData(lamp->lightData);
    entity.InitialiseNode("Object3dNode", SceneNodeType::FloorObject);
    entity.InitSettings();
    return entity;
}

Object3dEntity& Object3dEntityBuilder::InstantiateAsset3dEntity(const std::shared_ptr<ObjectJson>& objectJson,
                                                                engine::Vector3 position,
                                                                engine::Quaternion rotation) {
    return Make(objectJson, position, rotation, nullptr);
}

Object3dEntity* Object3dEntityBuilder::InstantiateObject3dFromData(
    const std::shared_ptr<Object3dData>& data) {
    const auto objectJson = AssetResourceHandler::GetObjectJson(data->assetId);
    return objectJson ? &Make(objectJson, data->position, data->rotation, data) : nullptr;
}

// The arguments are taken by value because the routine goes on after its caller has returned;
// references could be dangling by the second frame.
engine::Routine Object3dEntityBuilder::InstantiateOverFrames(
    std::vector<std::shared_ptr<Object3dData>> objects, std::shared_ptr<SceneGroupNode> group,
    engine::Ref<ILocationBehaviour> room) {
    for (size_t i = 0; i < objects.size(); ++i) {
        // It also waits before the very first object, so nothing is built in the frame of the
        // call. 25 objects take three frames, with 10, 10 and 5.
        if (i % OBJECTS_PER_FRAME == 0) co_await engine::NextFrame();
        // A record whose product is gone is passed over and stays in the group's list of what
        // isn't built, so it isn't lost.
        if (auto* object = Object3dEntityBuilder().InstantiateObject3dFromData(objects[i])) {
            object->InjectLocationBehaviour(room);
            group->SetBuilt(objects[i]);
        }
    }
    // Once for the whole list, as Make itself doesn't tell the cart.
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
