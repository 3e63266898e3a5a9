// What only the plan shows and lets be picked: corners, and the symbols of things on walls. Its camera tells
// how it looks; the marks follow.
#pragma once

#include "app/core/service.h"
#include "engine/time/event.h"

namespace app {

class PlanMarks : public Service<PlanMarks> {
public:
    bool ArePickable() const { return arePickable; }
    void SetPickable(bool pickable);  // all there are, and those to come

    // From 0 for the nearest plan to 1 for the farthest; and how many times more than usual it shows for its
    // pixels: on high or low screens, and of large homes.
    float zoom = 0, widening = 1;
    void SetZoom(float newZoom, float newWidening);
    engine::Event<> OnZoomed;

private:
    bool arePickable = true;
};

}  // namespace app
