/*
 * Gives a catalogue product on a wall its usual height, its mesh scale, its collider, its symbol
 * in the plan and its record. The product in m_objectJson and the kind in m_wallAssetTypeSelected
 * are the shared state that nearly all of this reads, so both have to be set before SetupEntity()
 * runs. For scalable products ObjectDimensions overrides the length and height of the catalogue.
 */
#include "app/home/objects/wall_object_3d_entity.h"

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/objects/mounting_height.h"
#include "app/home/plan/wall_object_place_holder_controller.h"
#include "app/home/records/object_data.h"
#include "app/home/shell/wall_entity.h"

namespace app {

using engine::Vector3;

void WallObject3dEntity::SetWallAssetType(WallAssetTypes newWallAssetType) {
    m_wallAssetTypeSelected = newWallAssetType;
    // Catalogue sizes are in millimetres and m_height is in metres, hence the scale.
    const float height = m_objectJson->GetHeight() * WallEntity::FURNITURE_SCALE;
    switch (newWallAssetType) {
        case WallAssetTypes::puerta:
        case WallAssetTypes::armario:
            m_height = 0;
            break;
        case WallAssetTypes::ventana:
            // Bay windows with a blind start lower than other windows: the tests expect 0.1 for
            // them and 0.9 for the rest.
            m_height = HasAnyWord(m_objectJson->filters.subType, {"ventana mirador con persiana"})
                           ? MountingHeight::GetVerticalWindowHeight()
                           : MountingHeight::GetWindowHeight();
            break;
        case WallAssetTypes::pared:
            m_height = MountingHeight::GetWallObjectsHeight();
            break;
        case WallAssetTypes::cortina:
            m_height = MountingHeight::GetCurtainHeight();
            break;
        case WallAssetTypes::estor:
            m_height = std::fabs(MountingHeight::GetEstorHeight() - height);
            break;
        case WallAssetTypes::otros:
            // The decoration height is where the top of the object goes, so its own height is
            // taken off: 1.9 - 0.4 = 1.5 for one of 400 mm. One of 2500 mm would give -0.6, which
            // the absolute value turns into 0.6.
            m_height = std::fabs(MountingHeight::GetDecorationHeight() - height);
            break;
        case WallAssetTypes::mesaPared:
            m_height = MountingHeight::GetDeskHeigth();
            break;
        case WallAssetTypes::espejo:
            m_height = std::fabs(MountingHeight::GetMirrorHeight() - height);
            break;
    }
}

// --- Shape ---

void WallObject3dEntity::SetupEntity() {
    WallObjectEntity::SetupEntity();
    m_topSpriteController = WallObjectPlaceHolderController::Make(Owner());
    m_topSpriteController->SetDimensions(m_wallAssetTypeSelected, m_objectJson->GetNewLength(),
                                         m_objectJson->GetWidth(), IsSliding(*m_objectJson));
}

void WallObject3dEntity::UpdateObject(const std::shared_ptr<ObjectJson>& objectJson) {
    WallObjectEntity::UpdateObject(objectJson);
    const Dimensions& size = objectJson->info.dimensions;
    // A scalable product keeps the length that this object already has, while a fixed one takes
    // the length of the new product.
    const float length = objectJson->IsScalable() ? ObjectDimensions.x : size.length;
    m_topSpriteController->SetDimensions(m_wallAssetTypeSelected, length, size.width, IsSliding(*objectJson));
}

void WallObject3dEntity::EnableTopSprite() {
    m_topSpriteController->SetPickable(true);
}

void WallObject3dEntity::DisableTopSprite() {
    m_topSpriteController->SetPickable(false);
}

Vector3 WallObject3dEntity::GetMeshScale() const {
    const Dimensions& size = m_objectJson->info.dimensions;
    // Without a length or height in the catalogue there is nothing to divide by, so the base class
    // decides the scale, as it does for products of fixed size.
    if (!m_objectJson->IsScalable() || size.length == 0 || size.height == 0)
        return WallObjectEntity::GetMeshScale();
    // The model has the catalogue's size, so the scale is the wanted size over that one. A window
    // of 1000 by 2000 wanted at 1200 by 3000 gets 1.2 and 1.5. The depth is never stretched.
    return {ObjectDimensions.x / size.length, ObjectDimensions.y / size.height, 1};
}

// What stands on desks and shelves must not stop at the box around them.
bool WallObject3dEntity::NeedsExactCollider() const {
    const auto& subType = m_objectJson->filters.subType;
    return m_wallAssetTypeSelected == WallAssetTypes::mesaPared || AnyContainsText(subType, "estanterias") ||
           AnyContainsText(subType, "flotantes");
}

// --- Record ---

std::shared_ptr<Data> WallObject3dEntity::GetData(bool) {
    auto data = std::make_shared<LightWallObject3dData>();
    // The id of the previous record is carried over, so that a newer record still stands for the
    // same object.
    data->id = m_Data ? m_Data->id : Data::NewId();
    data->objectId = m_objectJson->_id;
    // The builder moves some products off the wall's face when it makes them. The record needs the
    // position from before that step, or the object would come further into the room with each
    // reload.
    data->position = GetStoredPosition();
    data->rotation = Pose().Rotation();
    data->lightData = GetLightData();
    if (m_objectJson->IsScalable()) data->newDimensions = ObjectDimensions;
    m_Data = data;
    return data;
}

}  // namespace app
