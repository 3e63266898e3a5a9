// How a wall shows in the plan: as a line, with its length beside it.
#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"

namespace app {

class WallEntity;

class WallMeasuresAndLineRenderer {
public:
    explicit WallMeasuresAndLineRenderer(WallEntity& wall) : _wallEntity(wall) {}

    // Puts one end of the line beside a corner: half the wall's thickness towards the other end.
    void SetLineRenderPosition(bool startVertex, float positionXAxis, float positionZAxis);
    void UpdateLineRenderPositions();  // from the wall's corners, with the length
    void ChangeLineRendererColor(engine::Color newColor);

    // --- The length, which cameras other than the plan's never see ---
    void ShowMeasurements();
    void HideMeasurements();
    void SetInHand(bool isSelected);                             // its length is what people look at
    void SetLength(engine::Vector3 start, engine::Vector3 end);  // the corners

private:
    WallEntity& _wallEntity;
};

}  // namespace app
