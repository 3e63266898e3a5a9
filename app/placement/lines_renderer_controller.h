// The guide lines of the plan: right through it, where what is being dragged is in line with other corners.
#pragma once

#include <map>
#include <span>

#include "app/placement/snap_controller.h"
#include "engine/object/singleton.h"

namespace engine {
class LineRenderer;
}

namespace app {

class LinesRendererController final : public engine::Singleton<LinesRendererController> {
public:
    // Of all points that are being dragged; lines that none of them needs disappear.
    void ShowLines(std::span<const SnapLines> points);
    void HideLines();

private:
    void DrawXAxisLine(float xPosition, int lineIndex);  // along z
    void DrawZAxisLine(float zPosition, int lineIndex);  // along x
    void HideLine(int index);
    void Draw(engine::Vector3 from, engine::Vector3 to, int lineIndex);
    engine::LineRenderer& GetLineRenderer(int index);

    // Point number k has the lines 2k and 2k + 1. Each is made when it is first needed, and kept.
    std::map<int, engine::Ref<engine::LineRenderer>> _lineRenderers;
};

}  // namespace app
