/*
 * Keeps two states of the plan, pickability and zoom, and passes each change on: the first by
 * calling every corner and wall object, the second by an event.
 */
#include "app/home/plan/plan_marks.h"

#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "app/home/world_manager.h"

namespace app {

void PlanMarks::SetPickable(bool pickable) {
    arePickable = pickable;
    const SceneHierarchyIterator& home = *WorldManager::Instance()->hierarchyIterator;
    for (VertexEntity& corner : home.GetVertices())
        pickable ? corner.EnableTopSprite() : corner.DisableTopSprite();
    for (WallObject3dEntity& object : home.GetWallObject3dAssets())
        pickable ? object.EnableTopSprite() : object.DisableTopSprite();
}

// Both values are stored before the event, so listeners read the new pair.
void PlanMarks::SetZoom(float newZoom, float newWidening) {
    zoom = newZoom;
    widening = newWidening;
    OnZoomed.Raise();
}

}  // namespace app
