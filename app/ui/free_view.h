// The part of the screen that no bar covers. Homes are fitted into it.
#pragma once

#include <array>

#include "engine/graphics/camera.h"

namespace app {

enum class ScreenEdge { Left, Right, Bottom, Top };

// Says of an interface element that, while it is shown, it covers the scene from an edge of the screen on:
//     bar.Add<CoversView>().from = ScreenEdge::Bottom;
class CoversView final : public engine::Component {
public:
    ScreenEdge from = ScreenEdge::Bottom;
    engine::Vector2 aside;  // so far from its place, which it is sliding to

    void OnEnabled() override;
    void OnDisabled() override;
};

// Of a camera that looks straight down.
struct PlanView {
    engine::Vector3 camera;  // stands above this point
    float size = 0;          // half the height that it sees, in metres
};

class FreeView {
public:
    static engine::Rect OnScreen();
    // The point of the screen that the camera looks straight at: its middle, or that of the free part while
    // pictures are framed there.
    static engine::Vector2 Axis();
    static void SetAimed(bool atFreePart);
    // The free part as it lies around that point, in place of the middle of the screen.
    static engine::Rect AroundAxis();
    // Times a projection: as if that part were the whole picture.
    static engine::Matrix4 Cut();
    // How far a camera that sees so many metres from top to bottom has to step, to the right and upward, for
    // what it has in the middle of the screen to stand in the middle of the free part.
    static engine::Vector3 StepAside(float seenHeight);
    // How a plan has to be seen for all of the home to lie there, with some room around it.
    static PlanView Fit(const engine::Bounds& home, float leastSize, const engine::Rect& free);
};

}  // namespace app
