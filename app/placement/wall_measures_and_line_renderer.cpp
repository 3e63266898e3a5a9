/*
 * Keeps a wall's line and the sign with its length in step with its corners and with the zoom. The
 * line and the sign belong to the WallEntity, and this code only writes to them. Moving a corner
 * goes through UpdateLineRenderPositions, which sets both ends and then has the wall renew its
 * length.
 */
#include "app/placement/wall_measures_and_line_renderer.h"

#include "app/editing/wall_build_mode.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/scene_label.h"
#include "engine/io/culture.h"

namespace app {

using engine::Vector3;

void WallMeasuresAndLineRenderer::SetLineRenderPosition(bool startVertex, float positionXAxis,
                                                        float positionZAxis) {
    const Vector3 corner{positionXAxis, WallBuildMode::buildHeight + WallBuildMode::GetVertexHeight(),
                         positionZAxis};
    const Vector3 inwards = _wallEntity.GetWallDirection() * (startVertex ? 1.0f : -1.0f);
    // Between corners at 0 and 4 m, a wall 0.1 m thick gets a line from 0.05 to 3.95, its length
    // between the faces.
    _wallEntity.m_lineRenderer->SetPoint(startVertex ? 0 : 1, corner + inwards * _wallEntity.halfWidth);
}

void WallMeasuresAndLineRenderer::UpdateLineRenderPositions() {
    // A wall that is still being made may have one corner; it then serves as both ends. At least
    // one has to exist.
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

float WallMeasuresAndLineRenderer::SignScale() {
    constexpr float SMALLEST = 80;  // interface units that a metre has to have
    if (!SceneCameraManager::mainCamera) return 1;
    const auto& camera = *SceneCameraManager::mainCamera->Get<engine::Camera>();
    // The orthographic size is half the picture's height in metres. A picture 800 high at size 10
    // has 40 for a metre, so signs double; from 80 on they keep their size.
    const float metre = camera.PixelSize().y / 2 / camera.OrthographicSize();
    return std::max(1.0f, SMALLEST / metre);
}

void WallMeasuresAndLineRenderer::ShowMeasurements() {
    _wallEntity.SetWallLenght();  // in the size of now
    _wallEntity.m_wallLenght->SetActive(true);
}

void WallMeasuresAndLineRenderer::HideMeasurements() {
    _wallEntity.m_wallLenght->SetActive(false);
}

void WallMeasuresAndLineRenderer::SetLength(float metres, Vector3 position) {
    _wallEntity.m_wallLenght->pose.SetPosition(position);
    WriteLength(*_wallEntity.m_wallLenght, metres);
}

void WallMeasuresAndLineRenderer::WriteLength(engine::SceneObject& sign, float metres) {
    const engine::Culture culture = engine::Host::Current().device.UserCulture();
    // The label is found even while the sign is switched off, so it can be written before it
    // shows. 3.5 becomes "3.50 m", with the user's own decimal sign.
    sign.GetBelow<engine::SceneLabel>(engine::Inactive::Include)
        ->SetText(engine::WriteNumber(metres, "0.00", culture) + " m");
    sign.pose.SetLocalScale(Vector3::One() * SignScale());
}

}  // namespace app
