/*
 * Lets floors and wall faces be painted through one kind of value. FloorOf and FaceOf fill in
 * either the room or the wall, and isFloor decides which of them the other methods use. Reading or
 * setting a material follows that reference unchecked, so IsThere should be asked first when the
 * object may be gone.
 */
#include "app/scene/shell/painted_surface.h"

#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/tree/scene_hierarchy_iterator.h"
#include "app/world_manager.h"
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

bool PaintedSurface::IsThere() const {
    return isFloor ? room && room->IsActive() : wall && wall->IsActive();
}

PaintedSurface::Material PaintedSurface::GetMaterial() const {
    if (isFloor) return room->GetLocationBehaviour()->GetFloorMaterial();
    return (isFrontFace ? wall->m_frontRenderer : wall->m_backRenderer)->SharedMaterial();
}

// Changes go through the room or the wall, though a face's material is read straight from its
// renderer.
void PaintedSurface::SetMaterial(const Material& material) const {
    if (isFloor) {
        room->GetLocationBehaviour()->SetFloorMaterial(material);
    } else if (isFrontFace) {
        wall->SetNewFrontMaterial(material);
    } else {
        wall->SetNewBackMaterial(material);
    }
}

// For a floor these are the floors of all rooms; for a face, the same side of the walls in its own
// room's list.
std::vector<PaintedSurface> PaintedSurface::AllAlike() const {
    std::vector<PaintedSurface> surfaces;
    if (isFloor) {
        for (Location& one : WorldManager::Instance()->hierarchyIterator->GetLocations())
            surfaces.push_back(FloorOf(one));
    } else {
        for (const auto& one : wall->GetLocationBehaviour()->GetWallList())
            surfaces.push_back(FaceOf(*one, isFrontFace));
    }
    return surfaces;
}

}  // namespace app
