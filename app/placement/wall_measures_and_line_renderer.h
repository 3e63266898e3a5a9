// How a wall shows in the plan: as a line, with its length beside it.
#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"

namespace engine {
class SceneObject;
}

namespace app {

class WallEntity;

class WallMeasuresAndLineRenderer {
public:
    explicit WallMeasuresAndLineRenderer(WallEntity& wall) : _wallEntity(wall) {}

    // Puts one end of the line beside a corner: half the wall's thickness towards the other end.
    void SetLineRenderPosition(bool startVertex, float positionXAxis, float positionZAxis);
    void UpdateLineRenderPositions();  // from the wall's corners, with the length
    void ChangeLineRendererColor(engine::Color newColor);

    // The length, which cameras other than the plan's never see.
    void ShowMeasurements();
    void HideMeasurements();
    void SetLength(float metres, engine::Vector3 position);
    // How large signs have to be to be read at the plan's present zoom; and how far from the wall, in metres.
    static float SignScale();
    static float LengthDistance() { return 0.6f * SignScale(); }
    static void WriteLength(engine::SceneObject& sign, float metres);  // on a wall's, or a copy of it

private:
    WallEntity& _wallEntity;
};

}  // namespace app
