/*
 * Lets a floor, a wall's face and a moulding be painted through one small value. The three
 * factories decide which of them it is, and each method branches on that: a floor goes to its
 * room, a moulding to the wall's mouldings and a face to the wall. The value holds only
 * references, so IsThere has to be asked before the material is read or set if the room or wall
 * may be gone.
 */
#include "app/home/shell/painted_surface.h"

#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "app/home/world_manager.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

PaintedSurface PaintedSurface::FloorOf(Location& room) {
    PaintedSurface surface;
    surface.isFloor = true;
    surface.room = room;
    return surface;
}

PaintedSurface PaintedSurface::FaceOf(WallEntity& wall, bool isFrontFace) {
    PaintedSurface surface;
    surface.wall = wall;
    surface.isFrontFace = isFrontFace;
    return surface;
}

// Built on FaceOf, so a moulding also carries its wall and the side it is on; only the kind is
// added.
PaintedSurface PaintedSurface::MoldingOf(WallEntity& wall, WallMoldings::Place place) {
    PaintedSurface surface = FaceOf(wall, place.isFrontFace);
    surface.molding = place.kind;
    return surface;
}

std::optional<WallMoldings::Place> PaintedSurface::GetMolding() const {
    if (!molding) return std::nullopt;
    return WallMoldings::Place{*molding, isFrontFace};
}

bool PaintedSurface::IsThere() const {
    return isFloor ? room && room->IsActive() : wall && wall->IsActive();
}

bool PaintedSurface::IsPartOf(const Entity& entity) const {
    return isFloor ? room.Get() == &entity : wall.Get() == &entity;
}

PaintedSurface::Material PaintedSurface::GetMaterial() const {
    if (isFloor) return room->GetLocationBehaviour()->GetFloorMaterial();
    if (molding) {
        // GetMolding() has a value here, since the kind was checked just before.
        const MoldingEntity* pieces = wall->GetWallMoldings()->GetMolding(*GetMolding());
        return pieces ? pieces->GetMaterial() : nullptr;
    }
    return (isFrontFace ? wall->m_frontRenderer : wall->m_backRenderer)->SharedMaterial();
}

void PaintedSurface::SetMaterial(const Material& material) const {
    if (isFloor) {
        room->GetLocationBehaviour()->SetFloorMaterial(material);
    } else if (molding) {
        wall->GetWallMoldings()->SetMaterial(*GetMolding(), material);
    } else if (isFrontFace) {
        wall->SetNewFrontMaterial(material);
    } else {
        wall->SetNewBackMaterial(material);
    }
}

// The wall or room has to exist. Mouldings have no awaited choice and always answer null.
std::shared_ptr<MaterialData> PaintedSurface::GetAwaited() const {
    if (isFloor) return room->GetFloor().GetAwaited();
    return molding ? nullptr : wall->GetAwaited(isFrontFace);
}

void PaintedSurface::Await(const MaterialData& choice) const {
    isFloor ? room->GetFloor().Await(choice) : wall->Await(isFrontFace, choice);
}

std::vector<PaintedSurface> PaintedSurface::AllAlike() const {
    std::vector<PaintedSurface> surfaces;
    if (isFloor) {
        for (Location& one : WorldManager::Instance()->hierarchyIterator->GetLocations())
            surfaces.push_back(FloorOf(one));
        return surfaces;
    }
    const auto& room = wall->GetLocationBehaviour();
    // Without a room there are no neighbours to ask, so the surface stands alone.
    if (!room) return {*this};
    for (const auto& one : room->GetWallList()) {
        // The copy keeps the side and the kind of moulding; only the wall is exchanged.
        surfaces.push_back(*this);
        surfaces.back().wall = one;
    }
    return surfaces;
}

}  // namespace app
