#include "cloud/rendering/denoiser.h"

#include "cloud/rendering/light.h"
#include "cloud/rendering/network.h"
#include "cloud/rendering/parallel.h"
#include "engine/graphics/eye.h"

namespace cloud::rendering {
namespace {

// The network knows light as eyes do, who see a step in the dark as well as in the sun.
constexpr float BRIGHTEST = 65504;
constexpr float A = 1.41283765e3f, B = 1.64593172f, C = 4.31384981e-1f, D = -2.94139609e-3f,
                E = 1.92653254e-1f, F = 6.26026094e-3f, G = 9.98620152e-1f;

float ToShade(float light) {
    if (light <= 1.5794576e-6f) return A * light;
    if (light <= 3.22087631e-2f) return B * std::pow(light, C) + D;
    return E * std::log(light + F) + G;
}
float ToLight(float shade) {
    if (shade <= 2.23151711e-3f) return shade / A;
    if (shade <= 3.70974749e-1f) return std::pow((shade - D) / B, 1 / C);
    return std::exp((shade - G) / E) - F;
}

}  // namespace

// Light is smoothed apart from the colour that it falls on, so that whatever is painted or woven stays sharp.
std::vector<Vector3> Denoise(const Photograph& picture, int threads) {
    constexpr int STEP = 16;         // the network's sides are multiples of it
    constexpr float MIDDLE = 0.18f;  // as bright as the network is used to
    const auto whole = [](int side) { return (side + STEP - 1) / STEP * STEP; };
    const float gain = MIDDLE / (UsualLight(picture) + engine::eye::DARK), most = ToShade(BRIGHTEST);
    // Beyond its edge the picture is mirrored: noise that goes on there as a line would count as one.
    const auto inside = [](int at, int side) { return at < side ? at : std::max(2 * side - 1 - at, 0); };
    const auto look = [&](int x, int y, float* numbers) {
        const int row = inside(y, picture.height), column = inside(x, picture.width);
        const Pixel& pixel = picture.pixels[size_t{1} * row * picture.width + static_cast<size_t>(column)];
        const float share = 1 / static_cast<float>(pixel.rays);
        const Vector3 light = WithoutColor(pixel.light * share, pixel.color * share) * gain,
                      normal = pixel.normal * share;
        for (int i = 0; i < 3; ++i) {
            numbers[i] = ToShade(std::min(light[i], BRIGHTEST)) / most;
            numbers[3 + i] = 0.5f;  // a colour like any other
            numbers[6 + i] = std::clamp(normal[i] / 2 + 0.5f, 0.f, 1.f);
        }
    };
    const Layer shades = RunNetwork(whole(picture.width), whole(picture.height), look, threads);
    std::vector<Vector3> light(picture.pixels.size());
    ForEach(picture.height, threads, [&](int y) {
        for (int x = 0; x < picture.width; ++x) {
            const size_t place = size_t{1} * y * picture.width + static_cast<size_t>(x);
            const Pixel& pixel = picture.pixels[place];
            for (int i = 0; i < 3; ++i) light[place][i] = ToLight(shades.At(x, y)[i] * most) / gain;
            light[place] = WithColor(light[place], pixel.color / static_cast<float>(pixel.rays));
        }
    });
    return light;
}

}  // namespace cloud::rendering
