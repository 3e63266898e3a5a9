// How a wall is stored and opened.
#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/records/wall_data.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

using engine::Ref;

// Gathers a new record from the wall's present state and leaves _wallData as it is, so a record
// must be there already. With regenerate, the objects on the wall are left out.
std::shared_ptr<WallData> WallEntity::CollectData(bool regenerate) {
    auto data = WallData::Make();
    // The new record points to the same material records, not to copies. WallMaterials::Load
    // compares these pointers, so a material that is still loading finds its face even after
    // GetData has replaced _wallData.
    data->frontMaterial = _wallData->frontMaterial;
    data->backMaterial = _wallData->backMaterial;
    data->frameMaterial = _wallData->frameMaterial;
    data->isHideWall = _wallVisibility->GetIsHideWall();
    data->wallType = WallTypeController::GetWallType(*this);
    // Older projects have walls of heights in between.
    if (height != WallTypeController::GetWallTypeHeight(data->wallType)) data->height = height;
    if (_wallMoldings) data->_moldingEntityData = _wallMoldings->GetEntityData();
    if (!regenerate) SetWallObjectsData(*data);
    return data;
}

static void SaveVertices(const WallEntity& wall, WallData& data) {
    const auto record = [](const Ref<VertexEntity>& vertex) {
        return std::static_pointer_cast<VertData>(vertex->GetData(true));
    };
    data.SaveVerticesData(record(wall.m_startVertex), record(wall.m_endVertex));
}

std::shared_ptr<Data> WallEntity::GetData(bool regenerate) {
    _wallData = CollectData(regenerate);
    SaveVertices(*this, *_wallData);
    return _wallData;
}

std::shared_ptr<WallData> WallEntity::GetDataButNowChangeDataInWall(bool regenerate) {
    SaveVertices(*this, *_wallData);
    auto data = CollectData(regenerate);
    // Cloned so that whoever gets this record doesn't share the moldings' record with the wall.
    if (data->_moldingEntityData) data->_moldingEntityData = data->_moldingEntityData->DeepClone();
    return data;
}

// Copies only the id and the pose into a fresh record of the wanted type; the callers add what
// else that type needs.
template <class Record>
static std::shared_ptr<Record> StoredOnWall(const wallDataObject& own) {
    auto record = Data::New<Record>();
    record->objectId = own.objectId;
    record->position = own.position;
    record->rotation = own.rotation;
    return record;
}

void WallEntity::SetWallObjectsData(WallData& data) {
    for (const auto& object : _wallAssets->m_InWallObjectsAttached) {
        if (!object || object->m_attachedWall != this) continue;  // a neighbour's door
        const auto own = std::dynamic_pointer_cast<wallDataObject>(object->GetData(false));
        if (!own) continue;
        auto record = StoredOnWall<wallDataObject>(*own);
        record->newDimensions = own->newDimensions;
        data.inWallObjects.push_back(std::move(record));
    }
    for (const auto& object : _wallAssets->m_WallObjectsAttached) {
        if (!object) continue;
        const auto own = object->GetData(true);
        // Boxes join the objects in the wall and keep their own record whole. Other wall objects
        // become light records, lamp or not; for those that aren't lamps, lightData is left unset.
        if (const auto box = std::dynamic_pointer_cast<VexaWallDataObject>(own)) {
            data.inWallObjects.push_back(box);
        } else if (const auto hung = std::dynamic_pointer_cast<wallDataObject>(own)) {
            auto record = StoredOnWall<LightWallObject3dData>(*hung);
            // A lamp whose model is still on its way has none yet.
            if (auto* lamp = dynamic_cast<const LightWallObject3dData*>(hung.get()))
                record->lightData = lamp->lightData;
            data.inWallLightObjects.push_back(std::move(record));
        }
    }
}

void WallEntity::SetData(const std::shared_ptr<Data>& data) {
    _wallMoldings = std::make_unique<WallMoldings>(*this);
    _wallData = std::dynamic_pointer_cast<WallData>(data);
    // A null record, or one of another kind, gives the wall a fresh record instead of a failure.
    if (!_wallData) _wallData = WallData::Make();
    // LoadMaterials and SetMaterial follow these pointers without a check, so a missing one gets a
    // record here.
    for (auto* material : {&_wallData->frontMaterial, &_wallData->backMaterial, &_wallData->frameMaterial}) {
        if (!*material) *material = MaterialData::Make("");
    }
    LoadMaterials();
    // A record without a positive height opens at buildHeight.
    height = _wallData->height > 0 ? _wallData->height : BuildMeasures::buildHeight;
    WallTypeController::SetWallType(_wallData->wallType, *this);
    _wallMoldings->GenerateAllWallMoldingsData(_wallData->moldingEntityData());
    // Hiding comes last because it also hides the moldings, which have to be generated by then.
    if (_wallData->isHideWall) _wallVisibility->SetHideWall();
}

}  // namespace app
