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

std::vector<Vector3> Develop(const Photograph& picture, std::vector<Vector3> light, const Home& home) {
    const float evening = home.Evening();
    const Vector3 gains = Balance(TintOf(picture), evening) *
                          (home.exposure * engine::eye::Exposure(UsualLight(picture), evening));
    for (Vector3& one : light) one = Vector3::Scale(one, gains);
    AddBloom(picture, light);
    for (Vector3& one : light) one = engine::eye::Film(one);
    return light;
}

}  // namespace cloud::rendering
