// How near a view is, for sliders and for what keeps its size on the screen: 0 is nearest, 1 farthest.
#pragma once

#include "engine/time/event.h"

namespace app {

struct Range {
    float min = 0, max = 0;

    float Clamp(float value) const { return std::clamp(value, min, max); }
    float ShareOf(float value) const { return (Clamp(value) - min) / (max - min); }
};

class ZoomValue {
public:
    engine::Event<float> ZoomValueChanged;

    // Every listener hears the present value at once.
    template <class Owner>
    void SubscribeZoomValueChange(Owner* owner, void (Owner::*listener)(float)) {
        ZoomValueChanged.Add(owner, listener);
        ZoomValueChanged.Raise(Percentage());
    }
    virtual void NotifyZoomValueHasChanged() { ZoomValueChanged.Raise(Percentage()); }

protected:
    ~ZoomValue() = default;
    virtual float Percentage() const = 0;
};

}  // namespace app
