// A room's floor or a wall's face, as something that can be given another material.
#pragma once

#include <vector>

#include "engine/graphics/material.h"
#include "engine/object/object.h"

namespace app {

class Location;
class WallEntity;

struct PaintedSurface {
    using Material = engine::Shared<engine::Material>;

    static PaintedSurface FloorOf(Location& room);
    static PaintedSurface FaceOf(WallEntity& wall, bool isFrontFace);

    bool IsFloor() const { return isFloor; }
    const engine::Ref<WallEntity>& GetWall() const { return wall; }  // nobody for a floor
    bool IsFrontFace() const { return isFrontFace; }
    bool IsThere() const;  // not taken out of the home
    Material GetMaterial() const;
    void SetMaterial(const Material& material) const;
    // Itself among them: every floor of the home, or that face of every wall of the room.
    std::vector<PaintedSurface> AllAlike() const;

private:
    bool isFloor = false;
    engine::Ref<Location> room;  // of a floor
    engine::Ref<WallEntity> wall;
    bool isFrontFace = true;
};

}  // namespace app
