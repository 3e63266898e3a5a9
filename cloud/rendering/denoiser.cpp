// Light is smoothed apart from the colour that it falls on. Around each pixel, those that look alike tell how
// light depends on the place in the picture and on the surface's direction; what that says of the pixel
// itself takes its place. Whether two pixels look alike in one half of the rays decides about the other half,
// so that no noise takes itself for a detail (after Bitterli and others, 2016).
#include "cloud/rendering/denoiser.h"

#include <array>

#include "cloud/rendering/light.h"
#include "cloud/rendering/parallel.h"

namespace cloud::rendering {
namespace {

// Light without colour, and how far the noise of each half goes.
struct Noisy {
    std::array<Vector3, 2> halves;
    float variance = 0;  // of the brightness
};
using Layer = std::vector<Noisy>;

template <class Action>
void EachPixel(const Photograph& picture, int threads, const Action& action) {
    ForEach(picture.height, threads, [&](int y) {
        for (int x = 0; x < picture.width; ++x) action(x, y, size_t{1} * y * picture.width + x);
    });
}

// Calls the action with the places of all pixels up to so many steps away, also with the pixel's own.
template <class Action>
void EachAround(const Photograph& picture, int x, int y, int reach, const Action& action) {
    for (int row = std::max(y - reach, 0); row <= std::min(y + reach, picture.height - 1); ++row) {
        for (int column = std::max(x - reach, 0); column <= std::min(x + reach, picture.width - 1); ++column)
            action(size_t{1} * row * picture.width + column);
    }
}

// --- Noise ---

Layer Separate(const Photograph& picture, int threads) {
    Layer layer(picture.pixels.size());
    EachPixel(picture, threads, [&](int, int, size_t here) {
        const Pixel& pixel = picture.pixels[here];
        const Vector3 color = pixel.color / static_cast<float>(pixel.rays);
        for (size_t half = 0; half < 2; ++half) {
            // A single ray stands for both halves.
            const uint32_t rays = (pixel.rays + 1 - half) / 2;
            const Vector3 light = rays > 0 ? pixel.light[half] / static_cast<float>(rays) : pixel.light[0];
            layer[here].halves[half] = WithoutColor(light, color);
        }
    });
    return layer;
}

// A dot that is far brighter than all around it in the other half, but for one of them, is chance.
Layer WithoutDots(const Photograph& picture, const Layer& before, int threads) {
    constexpr float FAR = 3;
    Layer after = before;
    EachPixel(picture, threads, [&](int x, int y, size_t here) {
        for (size_t half = 0; half < 2; ++half) {
            float brightest = 0, second = 0;
            EachAround(picture, x, y, 1, [&](size_t there) {
                const float grey = Grey(before[there].halves[1 - half]);
                second = std::max(second, std::min(grey, brightest));
                brightest = std::max(brightest, grey);
            });
            const float grey = Grey(before[here].halves[half]);
            if (grey > FAR * second) after[here].halves[half] *= FAR * second / grey;
        }
    });
    return after;
}

void MeasureNoise(const Photograph& picture, Layer& layer, int threads) {
    constexpr int REACH = 3;
    EachPixel(picture, threads, [&](int x, int y, size_t here) {
        float sum = 0, count = 0;
        EachAround(picture, x, y, REACH, [&](size_t there) {
            const float difference = Grey(layer[there].halves[0] - layer[there].halves[1]);
            sum += difference * difference / 2;
            ++count;
        });
        layer[here].variance = sum / count;
    });
}

// --- Neighbours ---

constexpr int SIDE = 32;       // of a tile, in pixels
constexpr int REACH = 3;       // steps in each direction in which a pixel looks around
constexpr int PATCH = 3;       // pixels around two that are compared with them
constexpr float ALIKE = 0.8f;  // in standard deviations of the noise

// Light depends on 1, the picture's two directions and the surface's three.
constexpr int TERMS = 6, PRODUCTS = TERMS * (TERMS + 1) / 2;

constexpr size_t ProductOf(int i, int j) {
    return static_cast<size_t>(i > j ? i * (i + 1) / 2 + j : j * (j + 1) / 2 + i);
}

// Least squares by elimination, from the last term to the first, which alone is wanted: the light where all
// others are 0.
Vector3 Solve(std::array<float, PRODUCTS> products, std::array<Vector3, TERMS> sums) {
    constexpr float LEAST = 0.02f;  // so that a term which hardly varies has no say
    const float all = products[0];
    for (int i = TERMS - 1; i > 0; --i) {
        const float pivot = products[ProductOf(i, i)] + LEAST * all;
        for (int row = 0; row < i; ++row) {
            const float share = products[ProductOf(i, row)] / pivot;
            for (int column = 0; column <= row; ++column)
                products[ProductOf(row, column)] -= share * products[ProductOf(i, column)];
            sums[static_cast<size_t>(row)] -= sums[static_cast<size_t>(i)] * share;
        }
    }
    return sums[0] / products[0];
}

// A part of the picture with all that its pixels are compared with, each number in a plane of its own.
class Tile {
public:
    // Compares pixels that stand so far apart, or up to REACH times as far.
    Tile(const Photograph& picture, int step)
        : picture(picture), step(step), margin(step * REACH + PATCH), width(SIDE + 2 * margin) {
        for (auto& plane : planes) plane.resize(size_t{1} * width * width);
    }

    void Smooth(int left, int top, const Layer& before, Layer& after) {
        Load(left, top, before);
        for (int half = 0; half < 2; ++half) {
            EachNeighbour([&](int across, int down, Weights& alike) {
                Compare(1 - half, across * step, down * step, alike);
            });
            for (int y = 0; y < std::min(SIDE, picture.height - top); ++y) {
                for (auto& plane : sums) plane.fill(0);
                EachNeighbour([&](int across, int down, const Weights& alike) {
                    Gather(half, across, down, y, alike);
                });
                for (int x = 0; x < std::min(SIDE, picture.width - left); ++x) {
                    Noisy& noisy = after[size_t{1} * (top + y) * picture.width + left + x];
                    noisy.halves[static_cast<size_t>(half)] = Answer(static_cast<size_t>(x));
                }
            }
        }
    }

private:
    enum { LIGHT = 0, GREY = 6, VARIANCE = 8, NORMAL, PLACE = NORMAL + 3, PLANES = PLACE + 3 };
    static constexpr int AROUND = SIDE + 2 * PATCH;  // a tile with the patches of its pixels
    using Weights = std::array<float, SIDE * SIDE>;

    template <class Action>
    void EachNeighbour(const Action& action) {
        size_t number = 0;
        for (int down = -REACH; down <= REACH; ++down) {
            for (int across = -REACH; across <= REACH; ++across) action(across, down, weights[number++]);
        }
    }

    void Load(int left, int top, const Layer& before) {
        for (int y = 0; y < width; ++y) {
            const int row = std::clamp(top + y - margin, 0, picture.height - 1);
            for (int x = 0; x < width; ++x) {
                const int column = std::clamp(left + x - margin, 0, picture.width - 1);
                const size_t from = size_t{1} * row * picture.width + column, to = size_t{1} * y * width + x;
                const Pixel& pixel = picture.pixels[from];
                const float share = 1 / static_cast<float>(pixel.rays);
                const auto put = [&](int plane, Vector3 value) {
                    for (int i = 0; i < 3; ++i) planes[static_cast<size_t>(plane + i)][to] = value[i];
                };
                put(LIGHT, before[from].halves[0]);
                put(LIGHT + 3, before[from].halves[1]);
                put(NORMAL, pixel.normal * share);
                put(PLACE, pixel.place * share);
                planes[GREY][to] = Grey(before[from].halves[0]);
                planes[GREY + 1][to] = Grey(before[from].halves[1]);
                planes[VARIANCE][to] = before[from].variance;
            }
        }
    }

    const float* Row(int plane, int y) const {
        return planes[static_cast<size_t>(plane)].data() + size_t{1} * (y + margin) * width + margin;
    }

    // Sets the weights of the pixels that stand so far away: by how much more the two patches differ than
    // noise does, and by whether they show the same surface.
    void Compare(int half, int across, int down, Weights& alike) {
        constexpr float LEAST = 1e-9f;
        for (int y = -PATCH; y < SIDE + PATCH; ++y) {
            const float *grey = Row(GREY + half, y), *otherGrey = Row(GREY + half, y + down) + across;
            const float *variance = Row(VARIANCE, y), *otherVariance = Row(VARIANCE, y + down) + across;
            std::array<float, AROUND> differences;
            for (int x = 0; x < AROUND; ++x) {
                const int at = x - PATCH;
                const float difference = grey[at] - otherGrey[at], one = variance[at],
                            other = otherVariance[at];
                differences[static_cast<size_t>(x)] = (difference * difference - one - std::min(one, other)) /
                                                      (ALIKE * ALIKE * (one + other) + LEAST);
            }
            for (int x = 0; x < SIDE; ++x) {
                float sum = 0;
                for (int i = 0; i <= 2 * PATCH; ++i) sum += differences[static_cast<size_t>(x + i)];
                rows[static_cast<size_t>(y + PATCH)][static_cast<size_t>(x)] = sum;
            }
        }
        for (int y = 0; y < SIDE; ++y) {
            std::array<const float*, 6> here, there;
            for (int i = 0; i < 6; ++i) {
                here[static_cast<size_t>(i)] = Row(NORMAL + i, y);
                there[static_cast<size_t>(i)] = Row(NORMAL + i, y + down) + across;
            }
            std::array<float, SIDE> row;  // which nothing else can overlap, so that several are done at once
            for (int x = 0; x < SIDE; ++x) {
                float sum = 0;
                for (int i = 0; i <= 2 * PATCH; ++i)
                    sum += rows[static_cast<size_t>(y + i)][static_cast<size_t>(x)];
                const float difference = std::max(sum, 0.f) / ((2 * PATCH + 1) * (2 * PATCH + 1));

                const float a = there[0][x] - here[0][x], b = there[1][x] - here[1][x],
                            c = there[2][x] - here[2][x];
                const float p = there[3][x] - here[3][x], q = there[4][x] - here[4][x],
                            r = there[5][x] - here[5][x];
                const float off = p * here[0][x] + q * here[1][x] + r * here[2][x];
                const float turned = (a * a + b * b + c * c) / 0.5f,
                            beside = off * off / (0.06f * (p * p + q * q + r * r) + 1e-8f);
                // Falls like a power of e, until it is 0.
                const float fall = std::max(1 - (difference + turned + beside) / 8, 0.f),
                            square = fall * fall;
                row[static_cast<size_t>(x)] = square * square * square * square;
            }
            std::copy(row.begin(), row.end(), &alike[static_cast<size_t>(y * SIDE)]);
        }
    }

    // Adds what a row of pixels learns from those that stand so far away.
    void Gather(int half, int across, int down, int y, const Weights& alike) {
        std::array<const float*, 3> light, there, here;
        for (int i = 0; i < 3; ++i) {
            const auto at = static_cast<size_t>(i);
            light[at] = Row(LIGHT + 3 * half + i, y + down * step) + across * step;
            there[at] = Row(NORMAL + i, y + down * step) + across * step;
            here[at] = Row(NORMAL + i, y);
        }
        // Plane by plane, which processors do for several pixels at once.
        const float* weight = &alike[static_cast<size_t>(y * SIDE)];
        std::array<std::array<float, SIDE>, TERMS> terms, weighted;
        terms[0].fill(1);
        terms[1].fill(static_cast<float>(across) / static_cast<float>(REACH));
        terms[2].fill(static_cast<float>(down) / static_cast<float>(REACH));
        for (size_t i = 0; i < 3; ++i) {
            for (int x = 0; x < SIDE; ++x) terms[3 + i][static_cast<size_t>(x)] = there[i][x] - here[i][x];
        }
        for (size_t i = 0; i < TERMS; ++i) {
            for (size_t x = 0; x < SIDE; ++x) weighted[i][x] = weight[x] * terms[i][x];
        }
        size_t plane = 0;
        const auto add = [&](const float* one, const float* other) {
            float* sum = sums[plane++].data();
            for (int x = 0; x < SIDE; ++x) sum[x] += one[x] * other[x];
        };
        for (size_t i = 0; i < TERMS; ++i) {
            for (size_t j = 0; j <= i; ++j) add(weighted[i].data(), terms[j].data());
        }
        for (size_t i = 0; i < TERMS; ++i) {
            for (size_t color = 0; color < 3; ++color) add(weighted[i].data(), light[color]);
        }
    }

    Vector3 Answer(size_t pixel) const {
        std::array<float, PRODUCTS> products;
        std::array<Vector3, TERMS> light;
        size_t plane = 0;
        for (float& one : products) one = sums[plane++][pixel];
        for (Vector3& one : light) {
            one = {sums[plane][pixel], sums[plane + 1][pixel], sums[plane + 2][pixel]};
            plane += 3;
        }
        const Vector3 mean = light[0] / products[0], solved = Solve(products, light);
        // Where there is little to go by, terms may lead astray.
        const auto isSound = [](float value, float usual) {
            return value >= usual * 0.5f && value <= usual * 2;
        };
        return isSound(Grey(solved), Grey(mean)) ? Vector3::Max(solved, {}) : mean;
    }

    const Photograph& picture;
    int step, margin, width;
    std::array<std::vector<float>, PLANES> planes;
    std::array<std::array<float, SIDE>, AROUND> rows;
    std::array<Weights, (2 * REACH + 1) * (2 * REACH + 1)> weights;  // of each neighbour
    std::array<std::array<float, SIDE>, PRODUCTS + 3 * TERMS> sums;  // for a row of pixels
};

Layer Smooth(const Photograph& picture, const Layer& before, int step, int threads) {
    Layer after(before.size());
    const int across = (picture.width + SIDE - 1) / SIDE, down = (picture.height + SIDE - 1) / SIDE;
    ForEach(across * down, threads, [&](int number) {
        const auto tile = std::make_unique<Tile>(picture, step);
        tile->Smooth(number % across * SIDE, number / across * SIDE, before, after);
    });
    return after;
}

// Edges have few pixels that look like them, so some noise is left there: dots, which all around them outdo.
Vector3 BetweenNeighbours(const Photograph& picture, const Layer& layer, int x, int y) {
    const auto lightAt = [&](size_t place) { return (layer[place].halves[0] + layer[place].halves[1]) / 2; };
    const size_t here = size_t{1} * y * picture.width + x;
    float lowest = engine::INFINITE, highest = 0;
    EachAround(picture, x, y, 1, [&](size_t there) {
        if (there == here) return;
        lowest = std::min(lowest, Grey(lightAt(there)));
        highest = std::max(highest, Grey(lightAt(there)));
    });
    const Vector3 light = lightAt(here);
    const float grey = Grey(light);
    return grey > 0 && lowest <= highest ? light * (std::clamp(grey, lowest, highest) / grey) : light;
}

}  // namespace

Denoised Denoise(const Photograph& picture, int threads) {
    Layer layer = WithoutDots(picture, Separate(picture, threads), threads);
    // Nearby pixels first, then those farther off, which show what noise is left.
    for (const int step : {1, 3, 9}) {
        MeasureNoise(picture, layer, threads);
        layer = Smooth(picture, layer, step, threads);
    }
    Denoised done{std::vector<Vector3>(layer.size()), std::vector<float>(layer.size())};
    EachPixel(picture, threads, [&](int x, int y, size_t here) {
        const Vector3 color = picture.pixels[here].color / static_cast<float>(picture.pixels[here].rays);
        done.light[here] = WithColor(BetweenNeighbours(picture, layer, x, y), color);
        // Each half was smoothed by itself.
        const float one = Grey(layer[here].halves[0]), other = Grey(layer[here].halves[1]);
        done.noise[here] = std::fabs(one - other) / std::max(one + other, 1e-9f);
    });
    return done;
}

}  // namespace cloud::rendering
