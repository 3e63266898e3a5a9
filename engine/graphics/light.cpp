#include "engine/graphics/light.h"

#include "engine/graphics/draw_commands.h"

namespace engine {

// As an eye sees it that is used to about 4300 K. It gets used to most of what is left, and still tells them
// apart.
Color WhiteOf(float kelvin) {
    struct Known {
        float kelvin;
        Color color;
    };
    static constexpr Known KNOWN[] = {
        {3000, {1, 0.8f, 0.54f}}, {4000, {1, 0.945f, 0.88f}}, {5000, {0.88f, 0.95f, 1}}};
    const Known* above = std::find_if(std::begin(KNOWN), std::end(KNOWN),
                                      [&](const Known& one) { return one.kelvin >= kelvin; });
    if (above == std::begin(KNOWN)) return above->color;
    if (above == std::end(KNOWN)) return std::prev(above)->color;
    const Known& below = *std::prev(above);
    return Color::Lerp(below.color, above->color, (kelvin - below.kelvin) / (above->kelvin - below.kelvin));
}

void Light::SetKind(LightKind newKind) {
    Set(kind, newKind, CONTENT);
}

void Light::SetColor(Color newColor) {
    Set(color, newColor, CONTENT);
}

void Light::SetIntensity(float newIntensity) {
    Set(intensity, newIntensity, CONTENT);
}

void Light::SetKelvin(float temperature) {
    Set(kelvin, temperature, CONTENT);
}

void Light::SetRange(float metres) {
    Set(range, metres, CONTENT);
}

void Light::SetSpotAngle(float degrees) {
    Set(spotAngle, degrees, CONTENT);
}

void Light::SetCastsShadows(bool soft) {
    Set(shadows, soft, CONTENT);
}

void Light::SetSize(Vector2 metres) {
    Set(size, metres, CONTENT);
}

void Light::Tell(CommandBuffer& changes, uint32_t parts) {
    DrawnComponent::Tell(changes, parts);
    if (!(parts & CONTENT)) return;
    const Color white = kelvin > 0 ? WhiteOf(kelvin) : Color::White();
    draw::Put(changes, draw::Light{Number(),
                                   static_cast<uint32_t>(kind),
                                   {color.r * white.r, color.g * white.g, color.b * white.b, 1},
                                   intensity,
                                   range,
                                   spotAngle,
                                   shadows,
                                   size});
}

}  // namespace engine
