/*
 * Converts the flat lists of an older project into the nested records of SceneEntityData. Each
 * room looks up its walls by id and each wall its two corners; the walls are then chained end to
 * end and turned clockwise. One set of object ids travels through all rooms, so the order of the
 * rooms decides which of them gets an object that is listed twice. Walls and outline are guarded
 * room by room. Corners, mouldings and objects are handed on as the same records, not as copies.
 */
#include "app/home/records/scene_data.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "engine/io/record_description.h"
#include "engine/time/log.h"

namespace app {
namespace {

using Walls = std::vector<std::shared_ptr<WallData>>;

// Passes over null entries, returns the first match and throws when there is none, so a wall is
// never built with a null corner.
template <class Record>
std::shared_ptr<Record> Find(const std::vector<std::shared_ptr<Record>>& records,
                             const engine::OptionalText& id) {
    const auto found =
        std::find_if(records.begin(), records.end(), [&](const auto& one) { return one && one->id == id; });
    if (found == records.end()) throw std::runtime_error("There is no record " + id);
    return *found;
}

// --- Walls ---

// The id of the material comes from the wall's list of ids, its paint from the list of materials.
std::shared_ptr<MaterialData> FaceMaterial(const WallData& old, size_t face) {
    if (face >= old.idMaterials.size()) return nullptr;
    // The two lists may differ in length: with three ids and one material, faces 1 and 2 keep
    // their ids but have no stored paint to copy.
    const auto stored = face < old.materials.size() ? old.materials[face] : nullptr;
    auto material = MaterialData::MakeChosen(old.idMaterials[face]);
    material->CopyMaterialData(stored.get());
    return material;
}

// Fills only the front face's baseboard and cornice. The back baseboard stays null, which the
// setters of WallData pass over.
std::shared_ptr<MoldingEntityData> ConvertOldMoldingDataToNewData(const WallData& old) {
    auto moldings = std::make_shared<MoldingEntityData>();
    moldings->frontFaceBaseboard = old.baseboard0;
    moldings->frontCeilingCornice = old.ceilingCornice0;
    return moldings;
}

// An object that several walls list stays with the first of them.
template <class Record>
std::vector<std::shared_ptr<Record>> TakeNew(
    const std::optional<std::vector<std::shared_ptr<Record>>>& objects, std::set<std::string>& taken) {
    std::vector<std::shared_ptr<Record>> fresh;
    for (const auto& object : objects.value_or(std::vector<std::shared_ptr<Record>>())) {
        // The insertion fails for an id that is already in the set, whichever wall or room brought
        // it there.
        if (object && taken.insert(object->id).second) fresh.push_back(object);
    }
    return fresh;
}

std::shared_ptr<WallData> TransferOldWallData(const SceneData& scene, const WallData& old,
                                              std::set<std::string>& takenObjects) {
    // A wall that two rooms list becomes two records, one for each room, which still share their
    // corners.
    auto wall = WallData::Make();
    wall->wallType = old.wallType;
    // Walls that name the same corner id get the very same VertData. OrderVerticesConsecutively
    // relies on this.
    wall->SaveVerticesData(Find(scene.m_vertexData, old.idStartVertex),
                           Find(scene.m_vertexData, old.idEndVertex));
    wall->frontMaterial = FaceMaterial(old, 0);
    wall->backMaterial = FaceMaterial(old, 1);
    wall->frameMaterial = FaceMaterial(old, 2);
    wall->_moldingEntityData = ConvertOldMoldingDataToNewData(old);
    wall->inWallObjects = TakeNew(old.InWallObjects, takenObjects);
    wall->inWallLightObjects = TakeNew(old.WallObjects, takenObjects);
    return wall;
}

// --- The outline ---

// Each wall begins in the very corner where the one before it ends.
Walls OrderVerticesConsecutively(Walls walls) {
    Walls chain;
    while (!walls.empty()) {
        auto next = walls.begin();
        if (!chain.empty()) {
            const auto& corner = chain.back()->verticesData->finalVertex;
            // Compares pointers, not positions: two corner records at the same place don't
            // connect. A wall that already points the right way is preferred to one that must be
            // turned.
            next = std::find_if(walls.begin(), walls.end(), [&](const auto& wall) {
                return wall->verticesData->initialVertex == corner;
            });
            if (next == walls.end()) {
                next = std::find_if(walls.begin(), walls.end(), [&](const auto& wall) {
                    return wall->verticesData->finalVertex == corner;
                });
                // Walls of a second, separate loop end up here. The caller's list keeps its order,
                // since this one is a copy.
                if (next == walls.end()) throw std::runtime_error("Connected Wall wasn't found");
                (*next)->SwapVertices();
            }
        }
        chain.push_back(*next);
        walls.erase(next);
    }
    return chain;
}

void OrderVerticesInClockwise(Walls& walls) {
    float turn = 0;
    for (const auto& wall : walls) {
        const engine::Vector3 start = wall->GetInitialVertex(), end = wall->GetFinalVertex();
        // Adds up to twice the enclosed area, positive when clockwise with x to the right and z
        // upwards. The square (0,0), (0,1), (1,1), (1,0) gives 0 + 2 + 0 + 0 = 2 and is left
        // alone.
        turn += (end.x - start.x) * (end.z + start.z);
    }
    if (turn >= 0) return;
    // Turning the walls A-B, B-C, C-A gives B-A, C-B, A-C, which is no chain. Only the reversed
    // list A-C, C-B, B-A is one again.
    for (const auto& wall : walls) wall->SwapVertices();
    std::reverse(walls.begin(), walls.end());
}

// --- Rooms ---

Walls GetWallDataFromRoom(const SceneData& scene, const RoomData& room, std::set<std::string>& takenObjects) {
    Walls walls;
    for (const auto& id : room.wallIdList) {
        walls.push_back(TransferOldWallData(scene, *Find(scene.m_WallsData, id), takenObjects));
    }
    return walls;
}

std::shared_ptr<LocationData> TransferRoom(const SceneData& scene, const RoomData& old,
                                           std::set<std::string>& takenObjects) {
    auto room = LocationData::Make();
    const bool hasMaterial = old.material && old.material->ExistData();
    room->FloorData->SetNewMaterialId(hasMaterial ? old.material->materialId : old.materialRefName);
    // Without its walls a damaged room can't be built, which its user is told then. The others are kept.
    engine::Guarded("Walls of an older project",
                    [&] { room->WallData = GetWallDataFromRoom(scene, old, takenObjects); });
    // Guarded apart from the step above, so walls that form no outline still stay in the room, in
    // their listed order.
    engine::Guarded("Outline of an older project", [&] {
        room->WallData = OrderVerticesConsecutively(room->WallData);
        OrderVerticesInClockwise(room->WallData);
    });
    return room;
}

}  // namespace

void SceneEntityData::TransferOldSceneData(const SceneData& sceneData) {
    std::set<std::string> takenObjects;
    for (const auto& room : sceneData.m_RoomsData) {
        if (room) locationData.push_back(TransferRoom(sceneData, *room, takenObjects));
    }
    // The old records don't say which room an object on the floor belongs to, so all of them are
    // listed as standing outside the rooms.
    object3dDataDetached = sceneData.m_asset3dData;
    vexaCubeDataDetached = sceneData.m_vexaObject3dData;
    directionalLightData = sceneData.m_directionalLightData;
    // Whichever room has them: lamps find the one below them themselves.
    const auto room = std::find_if(locationData.begin(), locationData.end(),
                                   [](const auto& one) { return one->GetFirstWall() != nullptr; });
    if (room != locationData.end()) (*room)->LightObjectData = sceneData.m_light3dData;
}

}  // namespace app
