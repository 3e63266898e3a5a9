#include "app/home/records/scene_entity_data.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/vexa_cube_entity.h"
#include "app/home/rooms/location.h"
#include "app/home/tree/scene_hierarchy_builder.h"

namespace app {

static constexpr float SAME_CORNER = 0.05f;  // no wall at all
static constexpr float SAME_WAY = 0.995f;    // cosine
static constexpr size_t FEWEST_WALLS = 3;

std::shared_ptr<SceneEntityData> SceneEntityData::Make() {
    auto data = New<SceneEntityData>();
    data->directionalLightData = New<DirectionalLightData>();
    return data;
}

void SceneEntityData::SetLocationData(const std::vector<engine::Ref<Location>>& rooms) {
    locationData.clear();
    for (const auto& room : rooms) {
        locationData.push_back(std::dynamic_pointer_cast<LocationData>(room->GetData(true)));
    }
    for (const auto& record :
         SceneHierarchyBuilder::Instance().GetHierarchy().LocationsRootNode->GetUnbuilt()) {
        locationData.push_back(std::dynamic_pointer_cast<LocationData>(record));
    }
}

void SceneEntityData::SetObject3dDataDetached(const std::vector<engine::Ref<ObjectEntity>>& objects) {
    object3dDataDetached.clear();
    vexaCubeDataDetached.clear();
    auto records = SceneHierarchyBuilder::Instance().GetHierarchy().DetachedObjectRootNode->GetUnbuilt();
    for (const auto& object : objects) {
        if (object) records.push_back(object->GetData(true));
    }
    for (const auto& record : records) {
        if (auto product = std::dynamic_pointer_cast<Object3dData>(record)) {
            object3dDataDetached.push_back(std::move(product));
        } else if (auto box = std::dynamic_pointer_cast<ObjectVexaData>(record)) {
            vexaCubeDataDetached.push_back(std::move(box));
        }
    }
}

using Wall = std::shared_ptr<WallData>;

static bool IsShort(const Wall& wall) {
    return wall->GetWallLenght() <= SceneEntityData::SHORTEST_WALL;
}
static bool IsNone(const Wall& wall) {
    return wall->GetWallLenght() <= SAME_CORNER;
}

// Of the angle between them: 1 for those in line, -1 for one back along the other.
static float Cosine(const Wall& one, const Wall& other) {
    const auto wayOf = [](const Wall& wall) {
        return (wall->GetFinalVertex() - wall->GetInitialVertex()).Normalized();
    };
    return engine::Vector3::Dot(wayOf(one), wayOf(other));
}

// The room would be none without its short walls: too few are left, or they all run the same way.
static bool IsNarrow(std::vector<Wall> walls) {
    std::erase_if(walls, IsShort);
    return walls.size() < FEWEST_WALLS || std::all_of(walls.begin(), walls.end(), [&](const Wall& wall) {
               return std::fabs(Cosine(wall, walls.front())) > SAME_WAY;
           });
}

// A picture may have its middle before the short piece of a wall that rooms behind it have divided.
static void HangElsewhere(const WallData& gone, LocationData& room) {
    for (const auto& object : gone.inWallObjects) room.AddObject(object);
    for (const auto& object : gone.inWallLightObjects) room.AddObject(object);
}

void SceneEntityData::CleanLocationData() {
    for (const auto& room : locationData) {
        const auto isGone = IsNarrow(room->WallData) ? IsNone : IsShort;
        auto& kept = room->WallData;
        auto walls = std::exchange(kept, {});
        std::rotate(walls.begin(), std::find_if_not(walls.begin(), walls.end(), isGone), walls.end());
        for (const Wall& wall : walls) {
            const bool mayGo = !kept.empty() && isGone(wall);
            // They begin where the one before them ends.
            if (!kept.empty()) wall->verticesData->initialVertex = kept.back()->verticesData->finalVertex;
            if (!mayGo || !IsShort(wall)) {  // several short ones together may go a long way
                kept.push_back(wall);
            } else if (Cosine(kept.back(), wall) > SAME_WAY) {  // both were one, which was divided
                kept.back()->verticesData->finalVertex = wall->verticesData->finalVertex;
            }
        }
        if (!kept.empty() && kept.back() != walls.back())
            kept.front()->verticesData->initialVertex = kept.back()->verticesData->finalVertex;
        for (const Wall& wall : walls) {
            if (std::find(kept.begin(), kept.end(), wall) == kept.end()) HangElsewhere(*wall, *room);
        }
    }
}

}  // namespace app
