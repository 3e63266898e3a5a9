/*
 * Moves a project between the live scene and the record that is saved. The two setters refill the
 * record from what stands in the scene and add the records that the hierarchy still holds as
 * unbuilt, so what couldn't be shown isn't lost on saving. CleanLocationData works the other way,
 * on a loaded record, and thins out its walls before rooms are built from them.
 */
#include "app/projects/scene_entity_data.h"

#include <algorithm>
#include <functional>

#include "app/rooms/location.h"
#include "app/scene/objects/object_3d_entity.h"
#include "app/scene/objects/vexa_cube_entity.h"
#include "app/scene/tree/scene_hierarchy_builder.h"

namespace app {

static constexpr float SHORTEST_WALL = 0.2f;
static constexpr float SAME_CORNER = 0.05f;  // no wall at all
static constexpr int FEWEST_WALLS = 3;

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
    // This list is a copy, so the objects appended below don't end up among the node's unbuilt
    // records.
    auto records = SceneHierarchyBuilder::Instance().GetHierarchy().DetachedObjectRootNode->GetUnbuilt();
    for (const auto& object : objects) {
        if (object) records.push_back(object->GetData(true));
    }
    for (const auto& record : records) {
        // The record's own type decides the list it goes to; one that is of neither type is left
        // out.
        if (auto product = std::dynamic_pointer_cast<Object3dData>(record)) {
            object3dDataDetached.push_back(std::move(product));
        } else if (auto box = std::dynamic_pointer_cast<ObjectVexaData>(record)) {
            vexaCubeDataDetached.push_back(std::move(box));
        }
    }
}

void SceneEntityData::CleanLocationData() {
    for (const auto& room : locationData) {
        const auto isShort = [](const auto& wall) { return wall->GetWallLenght() <= SHORTEST_WALL; };
        const auto isNone = [](const auto& wall) { return wall->GetWallLenght() <= SAME_CORNER; };
        // A narrow room would be none without its short walls.
        const bool isNarrow =
            std::count_if(room->WallData.begin(), room->WallData.end(), std::not_fn(isShort)) < FEWEST_WALLS;
        // Walls of 3, 0.15, 3 and 0.15 leave two above 0.2, fewer than three, so the room is
        // narrow and all four stay, as none is within 0.05. Of 4, 3, 4, 3 and 0.15, four are above
        // it and the last one goes.
        isNarrow ? std::erase_if(room->WallData, isNone) : std::erase_if(room->WallData, isShort);
    }
}

}  // namespace app
