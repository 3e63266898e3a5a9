#include "cloud/rendering/exposure.h"

#include "cloud/rendering/light.h"
#include "cloud/rendering/parallel.h"
#include "engine/graphics/eye.h"

namespace cloud::rendering {

namespace {

// Against the usual light.
constexpr float WHITE = 5, BRIGHTEST_DETOUR = 4, BRIGHTEST_SHADE = 3, VIEW = 0.8f, WORTH_A_RAY = 0.07f;

// Small ones rather than pixels, whose noise would count as darkness.
Photograph PartsOf(const Photograph& picture) {
    return picture.Smaller(std::clamp(std::min(picture.width, picture.height) / 9, 1, 16));
}

float InRoom(float behindGlass) {
    return 1.02f - behindGlass;
}

// The light that falls on things, by how much each part of the picture counts. They tell nothing of light
// that they don't throw back: it is there as `tint` says.
template <class Weigh>
float MiddleLight(const Photograph& parts, Vector3 tint, const Weigh& weigh) {
    double logs = 0, count = 0;
    for (const Pixel& part : parts.pixels) {
        const auto rays = static_cast<float>(part.rays);
        const Vector3 color = part.color / rays, light = WithoutColor(part.light / rays, color);
        const Vector3 told =
            Vector3::Min(Vector3::Max(color / DARKEST_COLOR, Vector3::One() * 1e-4f), Vector3::One());
        const float brightness = Grey(Vector3::Scale(light, told)) / Grey(Vector3::Scale(tint, told));
        const double weight = Highest(told) * weigh(part.behindGlass / rays);
        logs += weight * std::log(brightness + 1e-6f);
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
    const Photograph parts = PartsOf(picture);
    const Vector3 tint = TintOf(picture);
    const float light = MiddleLight(parts, tint, InRoom), usual = light + engine::eye::DARK;
    const float view = MiddleLight(parts, tint, [](float behindGlass) { return behindGlass + 1e-6f; });
    behindGlass = std::min(1.f, VIEW * usual / view);
    white = usual * WHITE;
    const float evening = home.Evening();
    const Vector3 balance = Balance(tint, evening);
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
    return MiddleLight(PartsOf(picture), TintOf(picture), InRoom);
}

// A red wall throws back no green, however much of it there is in the light. So things tell by how evenly
// they throw back all of it; where none does, the light counts as white. And what is darker than usual tells
// less, since much of its light has come by other walls.
Vector3 TintOf(const Photograph& picture) {
    constexpr float DOUBT = 0.001f;
    const float usual = MiddleLight(PartsOf(picture), Vector3::One(), InRoom);
    Vector3 sum;
    for (const Pixel& pixel : picture.pixels) {
        const float share = 1 / static_cast<float>(pixel.rays);
        const Vector3 color = pixel.color * share, light = WithoutColor(pixel.light * share, color);
        const float least = std::max(std::min({color.x, color.y, color.z}), 0.f),
                    all = light.x + light.y + light.z + 1e-6f;
        const float told = least / (Highest(color) + DARKEST_COLOR) * std::min(all / (3 * usual), 1.f);
        sum += (light * (told * told / all) + Vector3::One() * DOUBT) * InRoom(pixel.behindGlass * share);
    }
    // Warm lamps and skies of any colour light a room within these. What goes beyond comes of paint all
    // around, and white things take on some of that.
    constexpr Vector3 LEAST{0.7f, 0.75f, 0.2f}, MOST{2, 1.1f, 5};
    return Vector3::Min(Vector3::Max(sum / Grey(sum), LEAST), MOST);
}

Vector3 Balance(Vector3 tint, float evening) {
    return {engine::eye::Balance(tint.x, evening), engine::eye::Balance(tint.y, evening),
            engine::eye::Balance(tint.z, evening)};
}

}  // namespace cloud::rendering
