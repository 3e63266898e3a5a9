// How a room's outline gets and loses corners.
#include <algorithm>

#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/plan/wall_measures_and_line_renderer.h"
#include "app/home/records/wall_data.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"

namespace app {

using engine::Ref;
using engine::Vector3;

static void HideLengths(VertexEntity& vertex) {
    for (const auto& wall : vertex.GetAttachedWalls())
        wall->GetWallMeasuresAndLineRenderer().HideMeasurements();
}

// As the wall is now, without its objects, and with nothing that both walls would write to.
static std::shared_ptr<WallData> CopyWallData(WallEntity& wall) {
    auto data = wall.GetDataButNowChangeDataInWall(true);
    for (auto* material : {&data->frontMaterial, &data->backMaterial, &data->frameMaterial}) {
        *material = (*material)->DeepClone();
    }
    return data;
}

// Splits the wall at its end: a chain A-B-C becomes A-N-B-C, where N is newPosition. The existing
// end corner moves to N, a new one takes its old place at B, and the new wall runs from N to B.
// Returned are the moved corner and the new wall, not the new corner.
std::pair<Ref<VertexEntity>, Ref<WallEntity>> ILocationBehaviour::AddSuccessiveWallTo(WallEntity& currentWall,
                                                                                      Vector3 newPosition) {
    // The last wall of the outline has no adjacentWall; what follows it is the root. In that case
    // the new wall becomes the last one and its link stays empty.
    const bool isLast = !currentWall.adjacentWall;
    WallEntity& following = isLast ? Graph().RootWall() : *currentWall.adjacentWall;

    VertexEntity& corner = *currentWall.m_endVertex;
    HideLengths(corner);
    HideLengths(*currentWall.m_startVertex);
    VertexEntity& farCorner = _location.CreateVertex(corner.GetPosition());
    // The peers go with the place, not with the vertex: the new corner stands there from now on,
    // and the old one is about to leave.
    corner.GetEntityComponent<MergedEntityComponent>()->HandOverPeers(
        *farCorner.GetEntityComponent<MergedEntityComponent>());
    corner.MoveVertexAndWall(newPosition, currentWall);
    corner.RemoveAttachedWall(following);

    Graph().CurrentWall = currentWall;
    WallEntity& wall = _location.CreateWall(corner, farCorner, CopyWallData(currentWall));
    following.SetStartVertex(farCorner);
    wall.adjacentWall = isLast ? Ref<WallEntity>() : Ref<WallEntity>(following);

    currentWall.ReBuildWall();
    // Both walls have their final corners by now, and these decide where an object lies. If a wall
    // from 0 to 4 m is split at 1 m, what hangs at 3 m goes to the new wall.
    currentWall.GetWallAssets().AssignAllWallAssets(wall);
    wall.GetWallMeasuresAndLineRenderer().HideMeasurements();
    wall.GenerateMoldingsAndMaterials();
    SeparateFacesWhenDivide();
    ReBuildLocationMesh();
    _location.RebuildHolesInParentNode();
    wall.GetEntityComponent<MergedEntityComponent>()->MergeEntity();
    return {corner, wall};
}

// Joins the two walls at the vertex: incoming is kept and now ends at the far corner of outgoing.
// Gives null, with nothing changed yet, unless one wall ends here and another starts.
Ref<WallEntity> ILocationBehaviour::RemoveVertex(VertexEntity& vertex) {
    WallEntity *incoming = nullptr, *outgoing = nullptr;
    for (const auto& wall : vertex.GetAttachedWalls()) {
        (wall->m_endVertex == &vertex ? incoming : outgoing) = wall.Get();
    }
    if (!incoming || !outgoing) return nullptr;

    Graph().RemoveVertex(vertex);
    Graph().RemoveEdge(*outgoing);
    // Corners lie where all of their walls meet, so these must not count any longer.
    vertex.RemoveAttachedWall(*incoming);
    outgoing->m_endVertex->RemoveAttachedWall(*outgoing);
    incoming->SetEndVertex(*outgoing->m_endVertex);
    // If incoming is the last wall, outgoing is the root, and the wall after it becomes the new
    // root: of walls 0 to 3, losing the corner between 3 and 0 makes 1 the root. Otherwise
    // incoming takes over the link of outgoing, which is empty if that was the last.
    if (incoming->adjacentWall) {
        incoming->adjacentWall = outgoing->adjacentWall;
    } else {
        Graph().SetRootEdge(*outgoing->adjacentWall);
    }

    // Everything goes over, even what does not lie on the straightened wall, because outgoing
    // leaves the outline. The list is a copy, so the loop does not depend on what is detached
    // meanwhile.
    for (const auto& object : outgoing->GetWallAssets().GetAllAttachedWallObjects()) {
        outgoing->GetWallAssets().HandOver(*object, *incoming);
    }
    incoming->ReBuildWall();
    ReBuildLocationMesh();
    _location.RebuildHolesInParentNode();
    incoming->GetWallMeasuresAndLineRenderer().UpdateLineRenderPositions();
    HideLengths(*incoming->m_endVertex);
    HideLengths(*incoming->m_startVertex);
    return outgoing;
}

// The order of the list matters: an object that lies on two of the walls goes to the earlier one,
// and one that lies on none stays where it is.
void ILocationBehaviour::RecalculateAttachedWallObjects(
    WallEntity& wall, const std::vector<Ref<WallEntity>>& possibleNewWalls) {
    for (const auto& newWall : possibleNewWalls) wall.GetWallAssets().AssignAllWallAssets(*newWall);
}

void ILocationBehaviour::SeparateFacesWhenDivide() {
    for (const auto& wall : Graph().WallList) wall->GetWallFaces().SeparateFaces();
}

}  // namespace app
