/*
 * Removes repeated boxes from a project's record, list by list: on each wall, in each room and
 * outside the rooms. Boxes are compared within one list, so equal ones on two walls both stay.
 */
#include "app/projects/scene_entity_data_duplicated_vexa_cubes_cleaner.h"

#include <algorithm>

#include "app/home/records/scene_entity_data.h"

namespace app {

// Keeps the order of what remains: A, B, A, A becomes A, B in the first round. The reference stays
// valid during the erasing, because it refers to the record itself and the slot at i isn't
// touched.
template <class Record, class IsSame>
static void KeepFirst(std::vector<std::shared_ptr<Record>>& records, const IsSame& isSame) {
    for (size_t i = 0; i < records.size(); ++i) {
        const Record& first = *records[i];
        const auto isCopy = [&](const auto& later) { return isSame(first, *later); };
        records.erase(std::remove_if(records.begin() + i + 1, records.end(), isCopy), records.end());
    }
}

template <class Box>
static bool IsSameBox(const Box& a, const Box& b) {
    return a.position == b.position && a.rotation == b.rotation &&
           a.shapeData->dimensions == b.shapeData->dimensions;
}

// Wall objects of another kind fail the cast and so match nothing. For two boxes the same id is
// enough; otherwise size and place must both agree.
static bool IsSameOnWall(const wallDataObject& a, const wallDataObject& b) {
    const auto* first = dynamic_cast<const VexaWallDataObject*>(&a);
    const auto* later = dynamic_cast<const VexaWallDataObject*>(&b);
    return first && later &&
           (a.id == b.id || (a.newDimensions == b.newDimensions && IsSameBox(*first, *later)));
}

void SceneEntityData_DuplicatedVexaCubes_Cleaner::CleanDuplicatedSceneEntityData(SceneEntityData& sceneData) {
    for (const auto& room : sceneData.locationData) {
        for (const auto& wall : room->WallData) KeepFirst(wall->inWallObjects, IsSameOnWall);
        KeepFirst(room->VexaObject3dData, IsSameBox<ObjectVexaData>);
    }
    KeepFirst(sceneData.vexaCubeDataDetached, IsSameBox<ObjectVexaData>);
}

}  // namespace app
