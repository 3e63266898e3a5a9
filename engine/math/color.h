// A colour as designers write it: sRGB channels and opacity, each from 0 to 1.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/mathf.h"

namespace engine {

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    static constexpr Color Magenta() { return {1, 0, 1, 1}; }
    // "#RRGGBB" or "#RRGGBBAA", the sign may be missing; nothing for any other text.
    static std::optional<Color> FromHex(std::string_view text);
    static Color Lerp(Color from, Color to, float t);

    std::string ToHex() const;  // "RRGGBB"
    uint32_t ToRgba8() const;   // 0xRRGGBBAA
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    // Equal when no eye and no 8-bit picture could tell them apart.
    bool operator==(const Color& o) const;
};

}  // namespace engine
