// Keeps an element of a screen's canvas clear of notch and home bar, whichever way the device is held.
#pragma once

#include "engine/math/shapes.h"
#include "engine/object/component.h"

namespace engine {

class SafeArea final : public Component {
public:
    void OnEnabled() override { Fit(); }
    void OnFrame() override { Fit(); }

private:
    void Fit();

    Vector2 screen;
    Rect free;
};

}  // namespace engine
