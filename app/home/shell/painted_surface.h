// A room's floor, a wall's face or a moulding on it, as something that can be given another material.
#pragma once

#include <optional>
#include <vector>

#include "app/home/moldings/wall_moldings.h"

namespace app {

class Entity;
class Location;
struct MaterialData;

struct PaintedSurface {
    using Material = engine::Shared<engine::Material>;

    static PaintedSurface FloorOf(Location& room);
    static PaintedSurface FaceOf(WallEntity& wall, bool isFrontFace);
    static PaintedSurface MoldingOf(WallEntity& wall, WallMoldings::Place place);

    bool IsFloor() const { return isFloor; }
    const engine::Ref<WallEntity>& GetWall() const { return wall; }  // nobody for a floor
    bool IsFrontFace() const { return isFrontFace; }
    std::optional<WallMoldings::Place> GetMolding() const;  // none for a floor or a face
    bool IsThere() const;                                   // not taken out of the home
    bool IsPartOf(const Entity& roomOrWall) const;
    Material GetMaterial() const;  // null for a moulding that isn't there
    void SetMaterial(const Material& material) const;
    // What was chosen for a floor or a face while that is still on its way; null once it is there.
    std::shared_ptr<MaterialData> GetAwaited() const;
    void Await(const MaterialData& choice) const;
    // Itself among them: every floor of the home, or the same of every wall of the room.
    std::vector<PaintedSurface> AllAlike() const;

    bool operator==(const PaintedSurface& other) const = default;

private:
    bool isFloor = false;
    engine::Ref<Location> room;  // of a floor
    engine::Ref<WallEntity> wall;
    bool isFrontFace = true;
    std::optional<MoldingKind> molding;
};

}  // namespace app
