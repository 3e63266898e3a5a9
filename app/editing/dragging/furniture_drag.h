// Drags an object across the home, from the press on it until its release.
#pragma once

#include <vector>

#include "app/placement/furniture_snap.h"
#include "app/placement/wall_finder.h"
#include "engine/math/shapes.h"
#include "engine/object/object.h"

namespace app {

class CarriedObjects;
class ObjectEntity;

class FurnitureDrag {
public:
    FurnitureDrag(ObjectEntity& object, const CarriedObjects& carried, engine::Vector2 pressedAt);

    // The piece stays under the hand where it was taken, before the walls that are seen behind it, falls against
    // them and joins modules. Decoration stands on whatever is there.
    void MoveTo(engine::Vector2 pointer);

    static std::vector<SolidWall> WallsOfHome();  // against which it falls

private:
    std::optional<WallSpot> WallBehind(const engine::Ray& ray) const;
    std::optional<engine::Vector3> FindPlace(const engine::Ray& ray) const;
    std::vector<engine::Vector3> Corners() const;
    void JoinModules();

    engine::Ref<ObjectEntity> object;
    std::vector<engine::Ref<ObjectEntity>> moving;  // with what stands on it
    engine::Vector2 grip;                           // from the pointer to the object's place on the screen
    float height;
    bool isDecoration = false, isModule = false;
    bool isIndoors = false;  // at first
    engine::Bounds shape;  // in the object's own space
    std::vector<SolidWall> walls;
    WallFinder wallFinder;
};

}  // namespace app
