/*
 * Keeps the record and the render data of a product in step with its place in the scene, and
 * reports to the scene and the cart when it is shown, hidden or destroyed. Things at ceilings need
 * care: their pose is lowered by their own height only once the mesh has arrived.
 */
#include "app/home/objects/object_3d_entity.h"

#include "app/catalogue/records/object_json.h"
#include "app/home/records/object_data.h"
#include "app/home/render_nodes/render_node.h"
#include "app/home/scene_events.h"
#include "app/home/shell/wall_entity.h"
#include "app/ui/events/bar_events.h"

namespace app {

std::string Object3dEntity::GetId() const {
    return m_objectJson->_id;
}

// Placed at the ceiling's height: it hangs below that.
void Object3dEntity::OnMeshArrived() {
    if (HangsFromCeiling()) Pose().Translate(engine::Vector3::Down() * GetBounds().Size().y);
}

std::shared_ptr<RenderGroupNode> Object3dEntity::GetRenderAssetData() const {
    auto group = ObjectEntity::GetRenderAssetData();
    // Until the mesh is there the pose is still at the ceiling, so the catalogue's height stands
    // in for the measured one: 600 millimetres lower it by 0.6. Afterwards the pose has been
    // moved, and subtracting again would count the height twice.
    if (!m_meshRenderer && HangsFromCeiling())
        group->transform.position.y -= m_objectJson->GetHeight() * WallEntity::FURNITURE_SCALE;
    return group;
}

std::shared_ptr<Data> Object3dEntity::GetData(bool) {
    std::shared_ptr<Object3dData> data;
    // Lamps need the derived record, as Object3dEntityBuilder::Make recognises them by its type
    // when they are loaded.
    if (auto lightData = GetLightData()) {
        auto lamp = std::make_shared<LightObject3dData>();
        lamp->lightData = std::move(lightData);
        data = std::move(lamp);
    } else {
        data = std::make_shared<Object3dData>();
    }
    // Read before m_Data is replaced below, or the id would change with every save.
    data->id = m_Data ? m_Data->id : Data::NewId();
    data->assetId = m_objectJson->_id;
    data->position = GetStoredPosition();
    data->rotation = Pose().Rotation();
    m_Data = data;
    return data;
}

void Object3dEntity::ShowMe() {
    ObjectEntity::ShowMe();
    SceneEvents::Trigger_AssetInstanced({m_objectJson});
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

void Object3dEntity::HideMe() {
    ObjectEntity::HideMe();
    AssetDeleted();
}

void Object3dEntity::AssetDeleted() {
    // On quitting the objects are destroyed as well, but nothing has been removed from the home,
    // so no one is told.
    if (engine::Scene::IsQuitting()) return;
    SceneEvents::Trigger_AssetDeleted(*this);
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

}  // namespace app
