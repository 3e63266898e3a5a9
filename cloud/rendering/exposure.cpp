#include "cloud/rendering/exposure.h"

#include "cloud/rendering/light.h"
#include "cloud/rendering/parallel.h"
#include "engine/graphics/eye.h"

namespace cloud::rendering {

namespace {

// Against the usual light.
constexpr float WHITE = 5, BRIGHTEST_DETOUR = 4, BRIGHTEST_SHADE = 3, VIEW = 0.8f, WORTH_A_RAY = 0.07f;

// The light that falls on things, by how much each part of the picture counts.
template <class Weigh>
float MiddleLight(const Photograph& picture, const Weigh& weigh) {
    // Of small parts rather than pixels, whose noise would count as darkness.
    const Photograph parts = picture.Smaller(std::clamp(std::min(picture.width, picture.height) / 9, 1, 16));
    double logs = 0, count = 0;
    for (const Pixel& pixel : parts.pixels) {
        const auto rays = static_cast<float>(pixel.rays);
        const Vector3 light = WithoutColor(pixel.light / rays, pixel.color / rays);
        const double weight = weigh(pixel.behindGlass / rays);
        logs += weight * std::log(Grey(light) + 1e-6f);
        count += weight;
    }
    return static_cast<float>(std::exp(logs / count));
}

}  // namespace

void Pixel::Add(const Pixel& other) {
    light += other.light;
    color += other.color;
    normal += other.normal;
    behindGlass += other.behindGlass;
    rays += other.rays;
}

Photograph Photograph::Smaller(int times) const {
    Photograph smaller{width / times, height / times, {}};
    smaller.pixels.resize(size_t{1} * smaller.width * smaller.height);
    for (int y = 0; y < smaller.height * times; ++y) {
        for (int x = 0; x < smaller.width * times; ++x)
            smaller.pixels[size_t{1} * (y / times) * smaller.width + x / times].Add(
                pixels[size_t{1} * y * width + x]);
    }
    return smaller;
}

Exposure::Exposure(const Home& home, int width, int height, int ordered, int threads)
    : home(home), tracer(home, threads), ordered(ordered), threads(threads), picture{width, height, {}} {
    picture.pixels.resize(size_t{1} * width * height);
}

void Exposure::Expose(int x, int y) {
    const size_t number = size_t{1} * y * picture.width + x;
    Pixel& pixel = picture.pixels[number];
    Dice dice(static_cast<uint32_t>(number), pixel.rays);
    const Vector2 spot = dice.Pair();
    const auto width = static_cast<float>(picture.width), height = static_cast<float>(picture.height);
    const Ray ray = home.view.RayThrough((static_cast<float>(x) + spot.x) / width,
                                         (static_cast<float>(y) + spot.y) / height, width / height);
    Finding found = tracer.Follow(ray, dice);
    if (found.isBehindGlass) found.light *= behindGlass;
    pixel.light += Capped(found.light, white);
    pixel.color += found.color;
    pixel.normal += found.normal;
    pixel.behindGlass += found.isBehindGlass ? 1 : 0;
    ++pixel.rays;
}

void Exposure::ExposeAll(Time end) {
    // Rays of neighbours find much of the same in the processor's cache.
    constexpr int PART = 16;  // pixels along each side
    const int across = (picture.width + PART - 1) / PART, down = (picture.height + PART - 1) / PART;
    ForEach(across * down, threads, [&](int part) {
        if (rounds > 0 && std::chrono::steady_clock::now() > end) return;
        const int left = part % across * PART, top = part / across * PART;
        for (int y = top; y < std::min(top + PART, picture.height); ++y) {
            for (int x = left; x < std::min(left + PART, picture.width); ++x) Expose(x, y);
        }
    });
}

void Exposure::Continue(Time end) {
    ExposeAll(end);
    if (++rounds == 1) Measure();
}

// The first round only tells how bright the room is; what is chance and what is light shows by that.
void Exposure::Measure() {
    const float light = UsualLight(picture), usual = light + engine::eye::DARK;
    const float view = MiddleLight(picture, [](float share) { return share + 1e-6f; });
    behindGlass = std::min(1.f, VIEW * usual / view);
    white = usual * WHITE;
    const float evening = home.Evening();
    const Vector3 balance = Balance(TintOf(picture), evening);
    tracer.exposure = engine::eye::Exposure(light, evening);
    tracer.white = Vector3{1 / balance.x, 1 / balance.y, 1 / balance.z} / tracer.exposure;
    tracer.whiteBehindGlass = *tracer.white / behindGlass;
    tracer.brightest = usual * BRIGHTEST_DETOUR;
    tracer.brightestBehindGlass = std::max(usual, view) * BRIGHTEST_DETOUR;
    tracer.worthARay = usual * WORTH_A_RAY;
    tracer.brightestShade = usual * BRIGHTEST_SHADE;
    std::fill(picture.pixels.begin(), picture.pixels.end(), Pixel());
    ExposeAll(Time::max());
}

float UsualLight(const Photograph& picture) {
    return MiddleLight(picture, [](float behindGlass) { return 1.02f - behindGlass; });
}

Vector3 TintOf(const Photograph& picture) {
    Vector3 sum;
    for (const Pixel& pixel : picture.pixels) {
        const float share = 1 / static_cast<float>(pixel.rays);
        const Vector3 light = WithoutColor(pixel.light * share, pixel.color * share);
        sum += light * ((1.02f - pixel.behindGlass * share) / (light.x + light.y + light.z + 1e-6f));
    }
    return sum / Grey(sum);
}

Vector3 Balance(Vector3 tint, float evening) {
    return {engine::eye::Balance(tint.x, evening), engine::eye::Balance(tint.y, evening),
            engine::eye::Balance(tint.z, evening)};
}

}  // namespace cloud::rendering
