/*
 * Turns a project into bytes and back, and sorts out what can't be built. Reading tries the
 * current records first and then the older SceneData, which it converts. Either way Check then
 * sets damaged rooms and objects aside, by the IsSound overload for each record type, and the
 * cleaner removes duplicated boxes.
 */
#include "app/projects/project_file.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/home/records/scene_data.h"
#include "app/projects/scene_entity_data_duplicated_vexa_cubes_cleaner.h"
#include "engine/io/object_graph.h"

namespace app {
namespace {

// --- What may be wrong with a file that can be read ---

bool IsSound(engine::Vector3 vector) {
    return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}

bool HasPlace(const auto& object) {
    const engine::Quaternion turn = object.rotation;
    // One sum tests all four parts, as a NaN or an infinity in one of them carries through.
    return IsSound(object.position) && std::isfinite(turn.x + turn.y + turn.z + turn.w);
}

bool IsSound(const std::shared_ptr<ShapeData>& shape) {
    return shape && IsSound(shape->dimensions);
}

bool IsSound(const Object3dData& object) {
    return HasPlace(object);
}

bool IsSound(const ObjectVexaData& box) {
    return HasPlace(box) && IsSound(box.shapeData);
}

bool IsSound(const wallDataObject& object) {
    const auto* box = dynamic_cast<const VexaWallDataObject*>(&object);
    // Boxes share this list with other wall objects, and only they need a shape.
    return HasPlace(object) && IsSound(object.newDimensions) && (!box || IsSound(box->shapeData));
}

bool IsSound(const WallData& wall) {
    const auto& ends = wall.verticesData;
    return ends && ends->initialVertex && ends->finalVertex && IsSound(wall.GetInitialVertex()) &&
           IsSound(wall.GetFinalVertex());
}

// Answers how many had to go.
template <class Record>
int KeepSound(std::vector<std::shared_ptr<Record>>& records) {
    return std::erase_if(records, [](const auto& record) { return !record || !IsSound(*record); });
}

void CheckMoldings(const MoldingEntityData& moldings) {
    for (const auto& molding : {moldings.frontFaceBaseboard, moldings.frontCeilingCornice,
                                moldings.backCeilingCornice, moldings.backFaceBaseboard}) {
        if (!molding) continue;
        // A number from a file may be no value of the enum. The moulding is kept, but shows none.
        const bool isKnown = molding->moldingId >= MoldingsId{} && molding->moldingId <= MoldingsId::none;
        if (!isKnown) molding->moldingId = MoldingsId::none;
    }
}

bool HasOutline(const LocationData& room) {
    const auto& walls = room.WallData;
    // Fewer than three walls enclose nothing. Check relies on the null test here when it later
    // goes through the walls.
    return walls.size() >= 3 &&
           std::all_of(walls.begin(), walls.end(), [](const auto& wall) { return wall && IsSound(*wall); });
}

template <class Records>
void MoveTo(Records& target, auto& records) {
    target.insert(target.end(), records.begin(), records.end());
    records.clear();
}

void Check(SceneEntityData& project) {
    int& damaged = project.damagedObjects;
    // The list is taken out first, so that sound rooms can be put back into it, in their order,
    // during the loop.
    for (auto& room : std::exchange(project.locationData, {})) {
        // A null room becomes one without walls, so it is put aside and counted like other damaged
        // rooms.
        if (!room) room = std::make_shared<LocationData>();
        if (HasOutline(*room)) {
            project.locationData.push_back(room);
            continue;
        }
        // The room can't be built, but its furniture can stand where it stood.
        MoveTo(project.object3dDataDetached, room->Object3dData);
        MoveTo(project.object3dDataDetached, room->LightObjectData);
        MoveTo(project.vexaCubeDataDetached, room->VexaObject3dData);
        project.damagedRooms.push_back(room);
    }
    for (const auto& room : project.locationData) {
        for (const auto& wall : room->WallData) {
            damaged += KeepSound(wall->inWallObjects) + KeepSound(wall->inWallLightObjects);
            if (wall->_moldingEntityData) CheckMoldings(*wall->_moldingEntityData);
        }
        damaged += KeepSound(room->Object3dData) + KeepSound(room->LightObjectData) +
                   KeepSound(room->VexaObject3dData);
    }
    // Comes last, so that it also tests the furniture of the rooms put aside above.
    damaged += KeepSound(project.object3dDataDetached) + KeepSound(project.vexaCubeDataDetached);
}

}  // namespace

engine::Bytes WriteProjectFile(const std::shared_ptr<SceneEntityData>& project) {
    return engine::WriteGraph(project);
}

engine::Result<std::shared_ptr<SceneEntityData>> ReadProjectFile(std::span<const uint8_t> file) {
    auto project = engine::ReadGraph<SceneEntityData>(file);
    if (!project) {
        const auto old = engine::ReadGraph<SceneData>(file);
        // Neither form could be read; the error is that of the first attempt.
        if (!old) return project;
        project = {SceneEntityData::Make(), ""};
        project.value->TransferOldSceneData(**old);
    }
    Check(*project.value);
    SceneEntityData_DuplicatedVexaCubes_Cleaner::CleanDuplicatedSceneEntityData(*project.value);
    return project;
}

}  // namespace app
