#include "cloud/rendering/film.h"

#include <array>

#include "cloud/rendering/light.h"

namespace cloud::rendering {
namespace {

constexpr float MIDDLE = 1.3f;         // what the usual light becomes before the film's curve
constexpr float TINT_ADAPTION = 0.7f;  // how far the eye gets used to the light's colour

using Rows = std::array<Vector3, 3>;
Vector3 Turn(const Rows& rows, Vector3 color) {
    return {Vector3::Dot(rows[0], color), Vector3::Dot(rows[1], color), Vector3::Dot(rows[2], color)};
}

// AgX as the editor's view has it, with some contrast and colour given back.
Vector3 Film(Vector3 color) {
    static constexpr Rows TO_2020{
        {{0.6274f, 0.3293f, 0.0433f}, {0.0691f, 0.9195f, 0.0113f}, {0.0164f, 0.0880f, 0.8956f}}};
    static constexpr Rows FROM_2020{
        {{1.6605f, -0.5876f, -0.0728f}, {-0.1246f, 1.1329f, -0.0083f}, {-0.0182f, -0.1006f, 1.1187f}}};
    static constexpr Rows INSET{{{0.856627f, 0.0951212f, 0.0482516f},
                                 {0.137319f, 0.761242f, 0.101439f},
                                 {0.111898f, 0.0767994f, 0.811302f}}};
    static constexpr Rows OUTSET{{{1.1271f, -0.110607f, -0.0164939f},
                                  {-0.14133f, 1.157824f, -0.0164939f},
                                  {-0.14133f, -0.110607f, 1.251936f}}};
    color = Turn(INSET, Turn(TO_2020, color));
    for (int i = 0; i < 3; ++i) {
        const float x = std::clamp((std::log2(std::max(color[i], 1e-10f)) + 12.47393f) / 16.5f, 0.f, 1.f);
        const float x2 = x * x, x4 = x2 * x2;
        color[i] = 15.5f * x4 * x2 - 40.14f * x4 * x + 31.96f * x4 - 6.868f * x2 * x + 0.4298f * x2 +
                   0.1191f * x - 0.00232f;
    }
    color = Turn(OUTSET, color);
    for (int i = 0; i < 3; ++i) color[i] = std::pow(std::max(color[i], 0.f), 2.2f);
    color = Turn(FROM_2020, color);
    for (int i = 0; i < 3; ++i) color[i] = std::pow(std::clamp(color[i], 0.f, 1.f), 1.32f) * 1.14f;
    return Vector3::One() * Grey(color) * -0.06f + color * 1.06f;
}

// The light on all surfaces of the room, however bright they are.
Vector3 TintOf(const Photograph& picture) {
    Vector3 sum;
    for (const Pixel& pixel : picture.pixels) {
        const float share = 1 / static_cast<float>(pixel.rays);
        const Vector3 light = WithoutColor(pixel.light * share, pixel.color * share);
        sum += light * ((1.02f - pixel.behindGlass * share) / (light.x + light.y + light.z + 1e-6f));
    }
    return sum / Grey(sum);
}

// Around very bright spots a lens spreads some of their light, the less the farther away.
void AddBloom(const Photograph& picture, std::vector<Vector3>& light) {
    constexpr float BRIGHT = 1.5f, MOST = 6, SHARE = 0.08f;
    constexpr float REACH = 0.025f;  // of the picture's height
    std::vector<Vector3> glow(light.size());
    for (size_t i = 0; i < light.size(); ++i) {
        const float strength = Highest(light[i]), beyond = std::clamp(strength - BRIGHT, 0.f, MOST);
        if (beyond > 0) glow[i] = light[i] * (beyond / strength);
    }
    const float kept = std::exp(-1 / (REACH * static_cast<float>(picture.height)));
    const auto spread = [&](size_t first, size_t step, int count) {
        Vector3 before;
        for (size_t i = first, end = first + step * static_cast<size_t>(count); i != end; i += step)
            before = glow[i] = before * kept + glow[i] * (1 - kept);
        before = {};
        for (size_t i = first + step * static_cast<size_t>(count); i != first;) {
            i -= step;
            before = glow[i] = before * kept + glow[i] * (1 - kept);
        }
    };
    const auto width = static_cast<size_t>(picture.width), height = static_cast<size_t>(picture.height);
    for (int pass = 0; pass < 2; ++pass) {
        for (size_t y = 0; y < height; ++y) spread(y * width, 1, picture.width);
        for (size_t x = 0; x < width; ++x) spread(x, width, picture.height);
    }
    for (size_t i = 0; i < light.size(); ++i) light[i] += glow[i] * SHARE;
}

}  // namespace

std::vector<Vector3> Develop(const Photograph& picture, std::vector<Vector3> light, float exposure) {
    const float gain = exposure * MIDDLE / UsualLight(picture);
    const Vector3 tint = TintOf(picture);
    const auto balance = [&](float channel) { return gain * std::pow(channel, -TINT_ADAPTION); };
    const Vector3 gains{balance(tint.x), balance(tint.y), balance(tint.z)};
    for (Vector3& one : light) one = Vector3::Scale(one, gains);
    AddBloom(picture, light);
    for (Vector3& one : light) one = Film(one);
    return light;
}

}  // namespace cloud::rendering
