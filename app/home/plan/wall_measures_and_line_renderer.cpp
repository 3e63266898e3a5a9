/*
 * Draws a wall's line in the plan and hands its length to the wall's PlanSign. It keeps no state
 * of its own but works on the fields of the wall it was made for. Line and length both stop half a
 * wall short of the corners.
 */
#include "app/home/plan/wall_measures_and_line_renderer.h"

#include "app/home/plan/plan_sign.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"

namespace app {

using engine::Vector3;

void WallMeasuresAndLineRenderer::SetLineRenderPosition(bool startVertex, float positionXAxis,
                                                        float positionZAxis) {
    const Vector3 corner{positionXAxis, BuildMeasures::buildHeight + BuildMeasures::GetVertexHeight(),
                         positionZAxis};
    const Vector3 inwards = _wallEntity.GetWallDirection() * (startVertex ? 1.0f : -1.0f);
    // For corners at x = 4 and x = 9 and a half width of 0.05 the line runs from 4.05 to 8.95.
    _wallEntity.m_lineRenderer->SetPoint(startVertex ? 0 : 1, corner + inwards * _wallEntity.halfWidth);
}

void WallMeasuresAndLineRenderer::UpdateLineRenderPositions() {
    // A wall with only one corner uses it for both ends; at least one must be there.
    const auto& start = _wallEntity.m_startVertex ? _wallEntity.m_startVertex : _wallEntity.m_endVertex;
    const auto& end = _wallEntity.m_endVertex ? _wallEntity.m_endVertex : start;
    const Vector3 from = start->GetPosition(), to = end->GetPosition();
    SetLineRenderPosition(true, from.x, from.z);
    SetLineRenderPosition(false, to.x, to.z);
    _wallEntity.SetWallLenght();
}

void WallMeasuresAndLineRenderer::ChangeLineRendererColor(engine::Color newColor) {
    _wallEntity.m_lineRenderer->SetColor(newColor);
}

void WallMeasuresAndLineRenderer::ShowMeasurements() {
    _wallEntity.m_wallLenght->Owner().SetActive(true);
}

void WallMeasuresAndLineRenderer::HideMeasurements() {
    // The sign keeps this flag while inactive and would otherwise come back in hand.
    SetInHand(false);
    _wallEntity.m_wallLenght->Owner().SetActive(false);
}

void WallMeasuresAndLineRenderer::SetInHand(bool isSelected) {
    _wallEntity.m_wallLenght->SetInHand(isSelected);
}

// Between the neighbours, and better outside of the room.
void WallMeasuresAndLineRenderer::SetLength(Vector3 start, Vector3 end) {
    const Vector3 inwards = (end - start).Normalized() * _wallEntity.halfWidth;
    // Away from the room in front if there is one. This is only the side tried first; the sign may
    // go to the other.
    const Vector3 outside = _wallEntity.GetWallNormal(!_wallEntity.GetWallFaces().GetFrontFaceRoom());
    _wallEntity.m_wallLenght->SetLength(start + inwards, end - inwards, outside, _wallEntity.wallLenght);
}

}  // namespace app
