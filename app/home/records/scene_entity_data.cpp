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

static bool IsShort(const std::shared_ptr<WallData>& wall) {
    return wall->GetWallLenght() <= SceneEntityData::SHORTEST_WALL;
}
static bool IsNone(const std::shared_ptr<WallData>& wall) {
    return wall->GetWallLenght() <= SAME_CORNER;
}

// It would be none without its short walls: too few are left, or they all run the same way.
static bool IsNarrow(std::vector<std::shared_ptr<WallData>> walls) {
    constexpr float SAME_WAY = 0.995f;  // cosine
    std::erase_if(walls, IsShort);
    const auto wayOf = [](const auto& wall) {
        return (wall->GetFinalVertex() - wall->GetInitialVertex()).Normalized();
    };
    return walls.size() < FEWEST_WALLS || std::all_of(walls.begin(), walls.end(), [&](const auto& wall) {
               return std::fabs(engine::Vector3::Dot(wayOf(wall), wayOf(walls.front()))) > SAME_WAY;
           });
}

void SceneEntityData::CleanLocationData() {
    for (const auto& room : locationData) {
        const auto isGone = IsNarrow(room->WallData) ? IsNone : IsShort;
        const auto walls = std::exchange(room->WallData, {});
        // Walls begin where the one before them ends. Several short ones together may go a long way.
        engine::Vector3 end = walls.empty() ? engine::Vector3() : walls.front()->GetInitialVertex();
        for (const auto& wall : walls) {
            const engine::Vector3 next = wall->GetFinalVertex();
            if (isGone(wall) && engine::Vector3::Distance(end, next) <= SHORTEST_WALL) continue;
            end = next;
            room->WallData.push_back(wall);
        }
    }
}

}  // namespace app
