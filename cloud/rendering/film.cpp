/*
 * Turns the light gathered in a picture into screen colours, and goes the other way for single
 * colours. Develop measures the usual light and its tint in the picture, scales the given light by
 * them, lets bright spots glow, and only then applies the film curve. LightOf undoes the film's
 * steps in reverse order, so both depend on the same constants and mixes in `engine::eye`.
 */
#include "cloud/rendering/film.h"

#include "cloud/rendering/light.h"
#include "engine/graphics/eye.h"

namespace cloud::rendering {
namespace {

// Around very bright spots a lens spreads some of their light, the less the farther away.
void AddBloom(const Photograph& picture, std::vector<Vector3>& light) {
    constexpr float BRIGHT = 1.5f, MOST = 6, SHARE = 0.08f;
    constexpr float REACH = 0.025f;  // of the picture's height
    std::vector<Vector3> glow(light.size());
    for (size_t i = 0; i < light.size(); ++i) {
        const float strength = Highest(light[i]), beyond = std::clamp(strength - BRIGHT, 0.f, MOST);
        // A strength of 3.5 is 2 beyond, so 2 / 3.5 of the colour glows and its hue stays. From
        // 7.5 on the glow grows no more.
        if (beyond > 0) glow[i] = light[i] * (beyond / strength);
    }
    // At a height of 1000 this is exp(-1 / 25), about 0.96 a pixel: a third is left after 25
    // pixels.
    const float kept = std::exp(-1 / (REACH * static_cast<float>(picture.height)));
    // One way alone would only smear the glow forwards, so it runs back as well. Beyond the edges
    // counts as dark.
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
    // A single pass would leave diamonds around the spots; a second makes them rounder.
    for (int pass = 0; pass < 2; ++pass) {
        for (size_t y = 0; y < height; ++y) spread(y * width, 1, picture.width);
        for (size_t x = 0; x < width; ++x) spread(x, width, picture.height);
    }
    for (size_t i = 0; i < light.size(); ++i) light[i] += glow[i] * SHARE;
}

// What becomes this colour when its channels are mixed so.
template <Vector3 (*Mix)(Vector3)>
Vector3 Unmixed(Vector3 color) {
    // Cramer's rule: this holds only for a linear Mix whose three results don't lie in one plane.
    const Vector3 x = Mix({1, 0, 0}), y = Mix({0, 1, 0}), z = Mix({0, 0, 1}), across = Vector3::Cross(y, z);
    return Vector3{Vector3::Dot(color, across), Vector3::Dot(color, Vector3::Cross(z, x)),
                   Vector3::Dot(color, Vector3::Cross(x, y))} /
           Vector3::Dot(x, across);
}

// That leaves so much on a layer of the film.
float LightOn(float layer) {
    // Halving works because the curve rises; 12 steps leave 1/4096 of the range, which counts in
    // powers of two.
    float low = 0, high = 1;
    for (int half = 0; half < 12; ++half) {
        const float middle = (low + high) / 2;
        (engine::eye::Curve(middle) < layer ? low : high) = middle;
    }
    return std::exp2(engine::eye::DARKEST + low * (engine::eye::BRIGHTEST - engine::eye::DARKEST));
}

}  // namespace

Vector3 LightOf(Vector3 color) {
    using namespace engine::eye;
    const auto unshaded = [](float shade) {
        // A negative shade would make `pow` give NaN.
        return MIDDLE * std::pow(std::max(shade, 0.f) / engine::eye::WHITE, 1 / CONTRAST);
    };
    color = Unmixed<OntoScreen>(color);
    color = Unmixed<OffFilm>({unshaded(color.x), unshaded(color.y), unshaded(color.z)});
    const Vector3 wanted = Unmixed<OntoFilm>({LightOn(color.x), LightOn(color.y), LightOn(color.z)});
    // No channel can have less than none. The most vivid colours get paler by that, and a little darker they
    // come closest.
    constexpr float DARKER = 2;
    const Vector3 light = Vector3::Max(wanted, {}), lack = light - wanted;
    // Wanted {-0.1, 0.5, 1} becomes {0, 0.5, 1} / 1.2.
    return light / (1 + DARKER * (lack.x + lack.y + lack.z) / Highest(light));
}

std::vector<Vector3> Develop(const Photograph& picture, std::vector<Vector3> light, const Home& home) {
    const float evening = home.Evening();
    const Vector3 gains = Balance(TintOf(picture), evening) *
                          (home.exposure * engine::eye::Exposure(UsualLight(picture), evening));
    for (Vector3& one : light) one = Vector3::Scale(one, gains);
    // After the gains, since BRIGHT is measured in exposed light, and before the film, which
    // flattens highlights. `light` needs one entry for each pixel of `picture`, in the same rows.
    AddBloom(picture, light);
    for (Vector3& one : light) one = engine::eye::Film(one);
    return light;
}

}  // namespace cloud::rendering
