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
    float aside = 0;  // so far to the right of its place, which it is sliding to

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
    // What the camera sees in it, as Camera::FrustumPlanes() answers for the whole screen.
    static std::array<engine::Plane, 6> Frustum(const engine::Camera& camera);
    // Where the camera has to step for what it has in the middle of the screen, so many metres ahead, to
    // stand in the middle of the free part.
    static engine::Vector3 StepAside(const engine::Camera& camera, float depth);
    // How a plan has to be seen for all of the home to lie there, with some room around it.
    static PlanView Fit(const engine::Bounds& home, float leastSize, const engine::Rect& free);
};

}  // namespace app
