// The demo home many times over, side by side: a project as large as a benchmark needs.
#pragma once

#include <fstream>

#include "app/home/records/scene_entity_data.h"
#include "cloud/demo_home.h"
#include "engine/io/record_json.h"

// Builds one project out of several copies of the demo home, all made from the same recipe. Each
// copy is first moved as a whole and gets its own ending on its ids; then its rooms and loose
// objects join the lists of the first copy, which serves as the project. The moving methods read
// the suffix and the way that the constructor sets anew for each copy, so both must be set before
// Move runs. With a count of zero the project stays null.
class DemoHomes {
public:
    std::shared_ptr<app::SceneEntityData> project;
    // Counted up by MoveObjects, so it covers furniture, lights and objects in walls of all
    // copies.
    int objects = 0;

    explicit DemoHomes(int count) {
        const auto boxes = engine::ReadFlatJson<app::VexaAssetList>(Read("settings/boxes.json"));
        const auto recipe = nlohmann::ordered_json::parse(Read("projects/demo_home.json"));
        for (int i = 0; i < count; ++i) {
            const auto home = cloud::MakeHome(recipe, boxes->objectVexa);
            // Copies of one recipe may repeat ids; the number keeps them apart, so that "wall"
            // becomes "wall-0" and "wall-1".
            suffix = "-" + std::to_string(i);
            // Four homes stand in a row: for i = 5 the way is (20, 0, 20).
            way = {static_cast<float>(i % 4) * SPACING, 0, static_cast<float>(i / 4) * SPACING};
            Move(*home);
            if (!project) {
                project = home;
            } else {
                Append(project->locationData, home->locationData);
                Append(project->object3dDataDetached, home->object3dDataDetached);
                Append(project->vexaCubeDataDetached, home->vexaCubeDataDetached);
            }
        }
    }

private:
    static constexpr float SPACING = 20;

    static std::string Read(const std::string& name) {
        std::ifstream file(std::string(ZELMORA_CONTENT) + "/" + name);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    template <class List>
    static void Append(List& list, const List& more) {
        list.insert(list.end(), more.begin(), more.end());
    }

    void Move(const app::SceneEntityData& home) {
        for (const auto& room : home.locationData) {
            room->id += suffix;
            for (const auto& wall : room->WallData) {
                wall->id += suffix;
                // The ends are reached through each wall, so no two walls may share a vertex
                // record: it would be moved twice.
                for (const auto& end : {wall->verticesData->initialVertex, wall->verticesData->finalVertex}) {
                    end->id += suffix;
                    end->position += way;
                }
                MoveObjects(wall->inWallObjects);
                MoveObjects(wall->inWallLightObjects);
            }
            MoveObjects(room->Object3dData);
            MoveObjects(room->LightObjectData);
            MoveObjects(room->VexaObject3dData);
        }
        MoveObjects(home.object3dDataDetached);
        MoveObjects(home.vexaCubeDataDetached);
    }
    void MoveObjects(const auto& list) {
        for (const auto& object : list) {
            object->id += suffix;
            object->position += way;
            ++objects;
        }
    }

    std::string suffix;
    engine::Vector3 way;
};
