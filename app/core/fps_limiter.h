// Caps the frame rate while the editor is idle or busy alike.
#pragma once

#include "engine/object/component.h"
#include "engine/time/clock.h"

namespace app {

class FPSLimiter : public engine::Component {
public:
    int target = 60;
    void OnCreated() override { engine::Frame::SetTargetRate(target); }
};

}  // namespace app
