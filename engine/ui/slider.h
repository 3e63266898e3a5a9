// A value in a range, set by a handle on a straight track or around an arc.
#pragma once

#include <functional>

#include "engine/ui/control.h"

namespace engine {

class Slider : public Control {
public:
    float Value() const { return value; }
    void SetValue(float newValue);  // held to the range
    float Min() const { return min; }
    float Max() const { return max; }
    Slider& SetRange(float newMin, float newMax);
    Slider& SetStep(float newStep);  // 0: any value
    // The value as people read it, for those who only hear it; by itself it is a number, or a share in
    // percent.
    Slider& SetWording(std::function<std::string(float)> newWording);
    // What shows the value: an image that fills up, and a handle that moves within its parent.
    Slider& SetParts(Image* newFilled, RectTransform* newHandle);

    Event<float> onChange;
    Event<> onPressed, onReleased;

    void OnEnabled() override;
    bool OnPointerDown(const Pointer& pointer) override;
    bool OnPointerUp(const Pointer& pointer) override;
    bool OnDragStart(const Pointer& pointer) override { return OnDrag(pointer); }
    bool OnDrag(const Pointer& pointer) override;
    bool DragsAtOnce() const override { return true; }

protected:
    virtual float ShareAt(Vector2 screenPoint) const;  // of the range
    virtual Vector2 HandleAt(float share) const;       // as a point of the handle's parent, (0, 0) to (1, 1)
    void ShowValue();

private:
    void Follow(const Pointer& pointer);
    void TellKind(CommandBuffer& changes) override;
    void OnChoose(float newValue) override { SetValue(newValue); }

    float value = 0, min = 0, max = 1, step = 0;
    std::function<std::string(float)> wording;
    Ref<Image> filled;
    Ref<RectTransform> handle;
};

class CircularSlider final : public Slider {
public:
    // Degrees clockwise from the top: where the least value is, and how far around the greatest.
    CircularSlider& SetArc(float newFrom, float newSweep);

private:
    float ShareAt(Vector2 screenPoint) const override;
    Vector2 HandleAt(float share) const override;

    float from = 0, sweep = 360;
};

}  // namespace engine
