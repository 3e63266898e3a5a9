/*
 * Makes wall records and changes their corners, materials and mouldings. Corners are shared
 * pointers, which neighbouring walls may hold too, so moving a corner's position moves it for each
 * of them. Both corners must be set through SaveVerticesData before a position or the length is
 * asked for, since the getters follow the pointers unchecked.
 */
#include "app/home/records/wall_data.h"

namespace app {

using engine::Vector3;

std::shared_ptr<VertData> VertData::Make(Vector3 position) {
    auto data = New<VertData>();
    data->position = position;
    return data;
}

float VerticesData::GetVerticesLenght() const {
    return Vector3::Distance(initialVertex->position, finalVertex->position);
}

std::shared_ptr<WallData> WallData::Make() {
    auto data = New<WallData>();
    // One place each for front, back and frame.
    data->idMaterials.resize(3);
    data->materials.resize(3);
    // Holds two null corners until SaveVerticesData fills them.
    data->verticesData = std::make_shared<VerticesData>();
    for (auto* material : {&data->frontMaterial, &data->backMaterial, &data->frameMaterial}) {
        *material = MaterialData::Make("");
    }
    return data;
}

const std::shared_ptr<MoldingEntityData>& WallData::moldingEntityData() {
    // Reading through this accessor can therefore add an empty record to the wall.
    if (!_moldingEntityData) _moldingEntityData = std::make_shared<MoldingEntityData>();
    return _moldingEntityData;
}

void WallData::SetFrontMaterialId(const std::string& materialId) {
    frontMaterial = MaterialData::MakeChosen(materialId);
}

void WallData::SetBackMaterialId(const std::string& materialId) {
    backMaterial = MaterialData::MakeChosen(materialId);
}

void WallData::SetFrameMaterialId(const std::string& materialId) {
    frameMaterial = MaterialData::MakeChosen(materialId);
}

void WallData::SetBaseBoardId(MoldingsId moldingId) {
    // The list copies the pointers, not the baseboards, so the change reaches the wall's own
    // records.
    for (const auto& baseboard :
         {moldingEntityData()->frontFaceBaseboard, moldingEntityData()->backFaceBaseboard}) {
        if (baseboard) baseboard->moldingId = moldingId;
    }
}

void WallData::EnableBaseBoardMaterial(bool automatic) {
    for (const auto& baseboard :
         {moldingEntityData()->frontFaceBaseboard, moldingEntityData()->backFaceBaseboard}) {
        if (baseboard) baseboard->automaticMaterial = automatic;
    }
}

void WallData::SetCeilingCorniceId(MoldingsId moldingId) {
    if (const auto& cornice = moldingEntityData()->frontCeilingCornice) cornice->moldingId = moldingId;
}

void WallData::EnableCeilingCorniceMaterial(bool automatic) {
    if (const auto& cornice = moldingEntityData()->frontCeilingCornice)
        cornice->automaticMaterial = automatic;
}

void WallData::SaveVerticesData(std::shared_ptr<VertData> start, std::shared_ptr<VertData> end) {
    // A wall that wasn't made by Make may have no VerticesData yet.
    if (!verticesData) verticesData = std::make_shared<VerticesData>();
    verticesData->initialVertex = std::move(start);
    verticesData->finalVertex = std::move(end);
}

Vector3 WallData::GetInitialVertex() const {
    return verticesData->initialVertex->position;
}

Vector3 WallData::GetFinalVertex() const {
    return verticesData->finalVertex->position;
}

float WallData::GetWallLenght() const {
    return verticesData->GetVerticesLenght();
}

void WallData::SwapVertices() {
    // Exchanges only this wall's pointers. The corner records and the walls that share them stay
    // as they are, and so do the front and back materials.
    std::swap(verticesData->initialVertex, verticesData->finalVertex);
}

}  // namespace app
