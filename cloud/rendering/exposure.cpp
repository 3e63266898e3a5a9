#include "cloud/rendering/exposure.h"

#include <numeric>

#include "cloud/rendering/denoiser.h"
#include "cloud/rendering/light.h"
#include "cloud/rendering/parallel.h"

namespace cloud::rendering {

namespace {

constexpr float DARK = 0.0045f;
// Against the usual light.
constexpr float WHITE = 5, BRIGHTEST_DETOUR = 4, BRIGHTEST_SHADE = 3, VIEW = 0.8f;

constexpr int PART = 16;  // pixels along each side of a part of the picture
// The noise of a finished part, as a share of the light, times the root of the rays that were ordered:
// whoever orders four times as many gets half of it.
constexpr float CLEAN = 0.6f;

// The light that falls on things, by how much each part of the picture counts.
template <class Weigh>
float MiddleLight(const Photograph& picture, const Weigh& weigh) {
    // Of small parts rather than pixels, whose noise would count as darkness.
    const Photograph parts = picture.Smaller(std::clamp(std::min(picture.width, picture.height) / 9, 1, 16));
    double logs = 0, count = 0;
    for (const Pixel& pixel : parts.pixels) {
        const auto rays = static_cast<float>(pixel.rays);
        const Vector3 light = WithoutColor((pixel.light[0] + pixel.light[1]) / rays, pixel.color / rays);
        const double weight = weigh(pixel.behindGlass / rays);
        logs += weight * std::log(Grey(light) + 1e-6f);
        count += weight;
    }
    return static_cast<float>(std::exp(logs / count));
}

}  // namespace

void Pixel::Add(const Pixel& other) {
    // Where one half has a ray more, the other gets the next.
    light[rays % 2] += other.light[0];
    light[(rays + 1) % 2] += other.light[1];
    color += other.color;
    normal += other.normal;
    place += other.place;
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

Exposure::Exposure(const Home& home, int width, int height, int mostRays, int threads)
    : home(home),
      tracer(home, threads),
      mostRays(mostRays),
      threads(threads),
      nextLook(std::max(mostRays / 5, 2)),
      picture{width, height, {}},
      across((width + PART - 1) / PART),
      down((height + PART - 1) / PART) {
    picture.pixels.resize(size_t{1} * width * height);
    unfinished.resize(size_t{1} * across * down);
    std::iota(unfinished.begin(), unfinished.end(), 0);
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
    pixel.light[pixel.rays % 2] += Capped(found.light, white);
    pixel.color += found.color;
    pixel.normal += found.normal;
    pixel.place += found.place;
    pixel.behindGlass += found.isBehindGlass ? 1 : 0;
    ++pixel.rays;
}

void Exposure::ExposeAll(Time end) {
    ForEach(static_cast<int>(unfinished.size()), threads, [&](int i) {
        if (rounds > 1 && std::chrono::steady_clock::now() > end) return;
        const int part = unfinished[static_cast<size_t>(i)];
        const int left = part % across * PART, top = part / across * PART;
        for (int y = top; y < std::min(top + PART, picture.height); ++y) {
            for (int x = left; x < std::min(left + PART, picture.width); ++x) Expose(x, y);
        }
    });
}

void Exposure::Continue(Time end) {
    ExposeAll(end);
    rays += static_cast<double>(unfinished.size());
    if (++rounds == 1) Measure();
    if (rounds != nextLook || rounds == mostRays) return;
    FinishClean(Denoise(picture, threads).noise);
    nextLook += nextLook / 2;
}

void Exposure::FinishClean(const std::vector<float>& noise) {
    const float most = CLEAN * CLEAN / static_cast<float>(mostRays);
    std::vector<float> sums(size_t{1} * across * down), counts(sums.size());
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const size_t part = size_t{1} * (y / PART) * across + x / PART;
            const float one = noise[size_t{1} * y * picture.width + x];
            sums[part] += one * one;
            ++counts[part];
        }
    }
    // A part next to a noisy one has some of it, too, and is smoothed by it.
    std::erase_if(unfinished, [&](int part) {
        for (int y = std::max(part / across - 1, 0); y <= std::min(part / across + 1, down - 1); ++y) {
            for (int x = std::max(part % across - 1, 0); x <= std::min(part % across + 1, across - 1); ++x) {
                const size_t near = size_t{1} * y * across + x;
                if (sums[near] > most * counts[near]) return false;
            }
        }
        return true;
    });
}

double Exposure::Done() const {
    return rays / (rays + static_cast<double>(unfinished.size()) * std::max(mostRays - rounds, 0));
}

// The first round only tells how bright the room is; what is chance and what is light shows by that.
void Exposure::Measure() {
    const float usual = UsualLight(picture);
    const float view = MiddleLight(picture, [](float share) { return share + 1e-6f; });
    behindGlass = std::min(1.f, VIEW * usual / view);
    white = usual * WHITE;
    tracer.brightest = usual * BRIGHTEST_DETOUR;
    tracer.brightestBehindGlass = std::max(usual, view) * BRIGHTEST_DETOUR;
    tracer.brightestShade = usual * BRIGHTEST_SHADE;
    std::fill(picture.pixels.begin(), picture.pixels.end(), Pixel());
    ExposeAll(Time::max());
}

float UsualLight(const Photograph& picture) {
    return MiddleLight(picture, [](float behindGlass) { return 1.02f - behindGlass; }) + DARK;
}

}  // namespace cloud::rendering
