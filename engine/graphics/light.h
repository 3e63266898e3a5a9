// A source of light. It shines along its object's forward direction.
#pragma once

#include "engine/graphics/drawn_component.h"
#include "engine/math/color.h"

namespace engine {

enum class LightKind { Spot, Sun, Point, Window };

// The white of a lamp, on the walk and in photographs.
Color WhiteOf(float kelvin);

// Intensity counts in thousands: 1 is 1000 lux of sun or 1000 candela of lamp. A window hands on the light of
// the sky behind it and counts as it is, 1.
class Light final : public DrawnComponent {
public:
    Light() = default;
    explicit Light(LightKind kind) : kind(kind) {}

    LightKind Kind() const { return kind; }
    void SetKind(LightKind newKind);
    Color GetColor() const { return color; }
    void SetColor(Color newColor);
    float Intensity() const { return intensity; }
    void SetIntensity(float newIntensity);
    float Kelvin() const { return kelvin; }  // tints the colour; 0: not at all
    void SetKelvin(float temperature);
    float Range() const { return range; }  // where a lamp's light ends, in metres; 0: nowhere
    void SetRange(float metres);
    float SpotAngle() const { return spotAngle; }  // of the whole cone, in degrees
    void SetSpotAngle(float degrees);
    bool CastsShadows() const { return shadows; }
    void SetCastsShadows(bool soft);
    Vector2 Size() const { return size; }  // of a window, across and up
    void SetSize(Vector2 metres);

private:
    void Tell(CommandBuffer& changes, uint32_t parts) override;

    LightKind kind = LightKind::Point;
    Color color;
    float intensity = 1, kelvin = 0, range = 10, spotAngle = 30;
    bool shadows = true;
    Vector2 size{1, 1};
};

}  // namespace engine
