/*
 * Converts colours between hex text, float channels and packed 32-bit values. Reading and writing
 * share one layout, red in the top byte and opacity in the lowest, and ToHex() drops that lowest
 * byte from ToRgba8(). Lerp() clamps its step and ToRgba8() its channels.
 */
#include "engine/math/color.h"

#include <fmt/format.h>

#include <charconv>

namespace engine {

std::optional<Color> Color::FromHex(std::string_view text) {
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return std::nullopt;
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    // Parsing stops at the first symbol that is no hex digit, so a text like "12345G" is caught by
    // where it ended.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    // Six digits get full opacity: 0x1463E6 becomes 0x1463E6FF.
    if (text.size() == 6) value = value << 8 | 0xFF;
    const auto channel = [value](int shift) { return static_cast<float>(value >> shift & 0xFF) / 255.0f; };
    return Color{channel(24), channel(16), channel(8), channel(0)};
}

Color Color::Lerp(Color from, Color to, float t) {
    t = Clamp01(t);
    return {from.r + (to.r - from.r) * t, from.g + (to.g - from.g) * t, from.b + (to.b - from.b) * t,
            from.a + (to.a - from.a) * t};
}

std::string Color::ToHex() const {
    return fmt::format("{:06X}", ToRgba8() >> 8);
}

uint32_t Color::ToRgba8() const {
    const auto channel = [](float value) {
        return static_cast<uint32_t>(RoundToInt(Clamp01(value) * 255.0f));
    };
    return channel(r) << 24 | channel(g) << 16 | channel(b) << 8 | channel(a);
}

bool Color::operator==(const Color& o) const {
    const float dr = r - o.r, dg = g - o.g, db = b - o.b, da = a - o.a;
    return dr * dr + dg * dg + db * db + da * da < 1e-10f;
}

}  // namespace engine
