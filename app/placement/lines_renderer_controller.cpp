/*
 * Draws guide lines across the plan with line renderers that are kept and reused by index.
 * ShowLines gives each point a pair of indices, draws the directions it has and disables the rest.
 * Draw sets points and width only where they differ, so repeated calls during a drag change
 * little. The width follows the camera's zoom only when lines are shown again.
 */
#include "app/placement/lines_renderer_controller.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/line_renderer.h"

namespace app {

using engine::Vector3;

static constexpr float MAX_LINE_DISTANCE = 50;  // each way from the middle of the plan
static constexpr float LINE_HEIGHT = 6.5f;      // above everything else in the plan
static constexpr float LINE_WIDTH = 0.005f;     // share of half the height that is seen

void LinesRendererController::ShowLines(std::span<const SnapLines> points) {
    int index = 0;
    for (const SnapLines& lines : points) {
        lines.x ? DrawXAxisLine(*lines.x, index) : HideLine(index);
        lines.z ? DrawZAxisLine(*lines.z, index + 1) : HideLine(index + 1);
        index += 2;
    }
    // Lines left from a longer list: after three points, a call with one hides indices 2 to 5. An
    // empty list hides all of them.
    for (auto line = _lineRenderers.lower_bound(index); line != _lineRenderers.end(); ++line)
        HideLine(line->first);
}

void LinesRendererController::HideLines() {
    ShowLines({});
}

void LinesRendererController::HideLine(int index) {
    // Looked up with find, since [] would add an empty entry for a line that was never drawn.
    const auto line = _lineRenderers.find(index);
    if (line != _lineRenderers.end()) line->second->SetEnabled(false);
}

void LinesRendererController::DrawXAxisLine(float xPosition, int lineIndex) {
    Draw({xPosition, LINE_HEIGHT, MAX_LINE_DISTANCE}, {xPosition, LINE_HEIGHT, -MAX_LINE_DISTANCE},
         lineIndex);
}

void LinesRendererController::DrawZAxisLine(float zPosition, int lineIndex) {
    Draw({MAX_LINE_DISTANCE, LINE_HEIGHT, zPosition}, {-MAX_LINE_DISTANCE, LINE_HEIGHT, zPosition},
         lineIndex);
}

void LinesRendererController::Draw(Vector3 from, Vector3 to, int lineIndex) {
    constexpr float COMPARISON_TOLERANCE = 0.01f;  // of what is seen, in metres
    engine::LineRenderer& line = GetLineRenderer(lineIndex);
    line.SetEnabled(true);
    // Comparing the starts is enough: an index keeps its direction, so the same start means the
    // same end.
    if (line.Points().empty() || !(line.Points()[0] == from)) line.SetPoints({from, to});
    const float width =
        SceneCameraManager::mainCamera->Get<engine::Camera>()->OrthographicSize() * LINE_WIDTH;
    // Small zoom changes are ignored: a size of 5 gives 0.025, and up to about 5.01 that width
    // stays.
    if (std::fabs(width - line.Width()) > COMPARISON_TOLERANCE * LINE_WIDTH) line.SetWidth(width);
}

engine::LineRenderer& LinesRendererController::GetLineRenderer(int index) {
    auto& line = _lineRenderers[index];
    if (!line) {
        engine::SceneObject& object =
            engine::Scene::Create("IntersectionLineRenderer_" + std::to_string(index), &Owner());
        object.SetLayer(engine::Layers::Index("TopView"));
        line = object.Add<engine::LineRenderer>();
        // Without these settings the line keeps the colour it was made with.
        if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
            line->SetColor(style->activeSceneColor);
    }
    return *line;
}

}  // namespace app
