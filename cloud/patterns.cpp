/*
 * Computes textures, a normal map and sky panoramas pixel by pixel from the position alone.
 * Variation comes from Chance(), a hash of whole numbers, and from Cloudy(), which blends it
 * smoothly and wraps it at the edges, so the same arguments give the same picture. A pattern
 * function answers with a factor of light for a place; Draw() finds it in PATTERNS, applies it to
 * the colour with Scaled() and shrinks the finer picture. DrawRoughness() and DrawSky() use
 * Cloudy() directly and paint at the final size.
 */
#include "cloud/patterns.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace cloud {

namespace {

using engine::Color;

constexpr float PATTERN_SIZE = 2;  // metres, of the usual ones
constexpr float JOINT = 0.004f;    // metres
constexpr int SAMPLES = 2;         // a pixel in each direction

// Light may exceed 1, as in the joints of Bricks(), so the channels are limited. Opacity stays as
// it was.
Color Scaled(const Color& color, float light) {
    return {std::clamp(color.r * light, 0.f, 1.f), std::clamp(color.g * light, 0.f, 1.f),
            std::clamp(color.b * light, 0.f, 1.f), color.a};
}

// The remainder of a negative number is negative in C++, hence the second step: -1 of 5 gives -1,
// then 4. The count must be positive.
int Wrap(int value, int count) {
    return (value % count + count) % count;
}

// From 0 to 1, always the same for the same place.
float Chance(int x, int y) {
    // Unsigned, so that overflow wraps around instead of being undefined, also for negative
    // places.
    uint32_t seed = static_cast<uint32_t>(x) * 374761393u + static_cast<uint32_t>(y) * 668265263u;
    seed = (seed ^ (seed >> 13)) * 1274126177u;
    return static_cast<float>((seed ^ (seed >> 16)) & 0xffff) / 65535.f;
}

// Smooth chance with the given number of waves across the picture, which it repeats after.
float Cloudy(float x, float y, int across, int down) {
    // Here x and y are shares of the picture, from 0 to 1, not metres.
    const float column = x * static_cast<float>(across), row = y * static_cast<float>(down);
    const int left = static_cast<int>(std::floor(column)), top = static_cast<int>(std::floor(row));
    // Flat at both ends, so that no crease shows where two cells meet. A quarter of the way gives
    // 0.156.
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const float right = ease(column - static_cast<float>(left)), below = ease(row - static_cast<float>(top));
    // Wrapping joins the edges: with 6 waves, x = 0.99 lies in cell 5, whose right neighbour is
    // cell 0 again. This needs whole numbers of waves.
    const auto at = [&](int i, int j) { return Chance(Wrap(left + i, across), Wrap(top + j, down)); };
    return std::lerp(std::lerp(at(0, 0), at(1, 0), right), std::lerp(at(0, 1), at(1, 1), right), below);
}

// Few waves along and many across stretch the spots into fibres. Both arguments are shares of the
// picture; swapping them turns the fibres by a quarter.
float Grain(float along, float across) {
    return 0.94f + 0.06f * Cloudy(along, across, 6, 160) + 0.06f * Cloudy(along, across, 3, 48);
}

// All take a place in metres and answer how light the surface is there.
struct Pattern {
    // A plain function without state. It must repeat after size, or a seam shows.
    float (*light)(float x, float y);
    float size = PATTERN_SIZE;  // metres after which it repeats in each direction
};

// 16 rows of two planks each, every row shifted by its own chance.
float Planks(float x, float y) {
    constexpr float WIDTH = 0.125f, LENGTH = 1;
    const int row = static_cast<int>(y / WIDTH);
    const float along = x + Chance(row, 7) * LENGTH;
    // The shift can push the end of a row into a third plank, which is the first one again:
    // shifted by 0.3, x = 1.9 gives 2.2 and so plank 0, the same as at x = 0.
    const int plank = Wrap(static_cast<int>(along / LENGTH), 2);
    const float fromEnd = std::fmod(along, LENGTH), fromSide = std::fmod(y, WIDTH);
    const float joint = fromEnd < JOINT || fromSide < JOINT ? 0.72f : 1;
    return joint * (0.9f + 0.16f * Chance(row, plank)) * Grain(x / PATTERN_SIZE, y / PATTERN_SIZE);
}

float Herringbone(float x, float y) {
    constexpr float WIDTH = 0.1f;
    constexpr int LENGTH = 5;  // widths
    const int column = static_cast<int>(x / WIDTH), row = static_cast<int>(y / WIDTH);
    // Counts the cells along a diagonal pattern that repeats after 10. Steps 0 to 4 are the cells
    // of a lying board from its left end, 9 down to 5 those of a standing one from its top. Column
    // 0, row 2 has step 8, so its board stands and began one row higher, in row 1.
    const int step = Wrap(column - row, 2 * LENGTH);
    const bool isLying = step < LENGTH;
    const int firstColumn = isLying ? column - step : column,
              firstRow = isLying ? row : row - (2 * LENGTH - 1 - step);
    const float alongX = x - static_cast<float>(firstColumn) * WIDTH,
                alongY = y - static_cast<float>(firstRow) * WIDTH;
    const float joint = alongX < JOINT || alongY < JOINT ? 0.74f : 1;
    // Must equal the picture's 2 metres and be a multiple of the 10 cells after which the boards
    // repeat.
    constexpr int COUNT = 20;  // widths in the whole picture
    // A board may begin outside the picture, so its first cell is wrapped to give both of its
    // parts one shade. The 100 keeps lying and standing boards apart, since wrapped rows end at
    // 19.
    const float shade =
        0.88f + 0.2f * Chance(Wrap(firstColumn, COUNT), Wrap(firstRow, COUNT) + (isLying ? 100 : 0));
    return joint * shade *
           (isLying ? Grain(x / PATTERN_SIZE, y / PATTERN_SIZE) : Grain(y / PATTERN_SIZE, x / PATTERN_SIZE));
}

// Three sizes of spots over each other, the finer the fainter.
float Plaster(float x, float y) {
    x /= PATTERN_SIZE;
    y /= PATTERN_SIZE;
    return 0.93f + 0.07f * Cloudy(x, y, 5, 5) + 0.04f * Cloudy(x, y, 17, 17) + 0.02f * Cloudy(x, y, 90, 90);
}

float Tiles(float x, float y) {
    constexpr float SIDE = 0.5f;
    if (std::fmod(x, SIDE) < JOINT || std::fmod(y, SIDE) < JOINT) return 0.84f;
    return (0.97f + 0.05f * Chance(static_cast<int>(x / SIDE), static_cast<int>(y / SIDE))) * Plaster(x, y);
}

float Bricks(float x, float y) {
    // 24 rows, an even number, so that the half-brick shift of odd rows continues across the edge.
    // The shift also reaches a ninth brick, which Wrap() makes the first.
    constexpr float LENGTH = 0.25f, HEIGHT = PATTERN_SIZE / 24;
    const int row = static_cast<int>(y / HEIGHT);
    const float along = x + (row % 2 == 0 ? 0 : LENGTH / 2);
    if (std::fmod(along, LENGTH) < 2 * JOINT || std::fmod(y, HEIGHT) < 2 * JOINT) return 1.18f;
    return (0.86f + 0.2f * Chance(Wrap(static_cast<int>(along / LENGTH), 8), row)) * Plaster(x, y);
}

float Stripes(float x, float) {
    return std::fmod(x, 0.2f) < 0.1f ? 1.06f : 0.97f;
}

// --- What furniture is made of ---

// One piece of wood, without joints.
float WoodGrain(float x, float y) {
    // The picture is 1 metre wide, so metres serve as shares for Cloudy() without a division. The
    // wave bends the rings a little; where it pushes them past the edge, Cloudy() wraps.
    const float wave = 0.03f * Cloudy(x, y, 3, 2), rings = Cloudy(x, y + wave, 2, 34);
    return 0.86f + 0.1f * rings + 0.08f * Cloudy(x, y, 5, 150) + 0.06f * Cloudy(x, y, 1, 7);
}

constexpr float WEAVE_SIZE = 0.5f;
float Weave(float x, float y) {
    constexpr int THREADS = 128;
    x /= WEAVE_SIZE;
    y /= WEAVE_SIZE;
    const int column = static_cast<int>(x * THREADS), row = static_cast<int>(y * THREADS);
    // Cells alternate like a chessboard between the thread that runs along the row and the one
    // along the column, each with a shade of its own. An even number of threads keeps this going
    // across the edge.
    const float thread = (column + row) % 2 == 0 ? Chance(row, 3) : Chance(column, 5);
    return 0.9f + 0.08f * thread + 0.05f * Chance(column, row) + 0.05f * Cloudy(x, y, 9, 9);
}

float Speckles(float x, float y) {
    const float grain = Cloudy(x, y, 220, 220);
    // Only the extremes of the fine noise become dark or light specks; what lies between stays
    // plain.
    return 0.93f + 0.06f * Cloudy(x, y, 7, 7) - (grain > 0.8f ? 0.16f : 0) + (grain < 0.15f ? 0.1f : 0);
}

float Veins(float x, float y) {
    x /= PATTERN_SIZE;
    y /= PATTERN_SIZE;
    // A vein runs where the noise crosses 0.5 and fades to nothing at width to either side. With a
    // width of 0.02, noise of 0.51 gives half a vein.
    const auto vein = [&](int waves, float width) {
        const float bent = 0.7f * Cloudy(x, y, waves, waves) + 0.3f * Cloudy(x, y, 3 * waves, 3 * waves);
        return std::max(0.f, 1 - std::abs(bent - 0.5f) / width);
    };
    return 1 - 0.26f * vein(3, 0.02f) - 0.1f * vein(7, 0.03f) - 0.05f * Cloudy(x, y, 4, 4);
}

float Wool(float x, float y) {
    return 0.93f + 0.08f * Cloudy(x / PATTERN_SIZE, y / PATTERN_SIZE, 200, 200);
}

float Diamonds(float x, float y) {
    constexpr float WIDTH = 0.5f, HEIGHT = PATTERN_SIZE / 3, LINE = 0.032f;
    const float shake = 0.02f * Cloudy(x / PATTERN_SIZE, y / PATTERN_SIZE, 24, 24);
    // Uses floor() because the second diagonal gets negative: -0.5 becomes 0.5, whereas
    // std::fmod() would leave -0.5, which counts as a line. The picture holds 4 by 3 whole
    // diamonds, so the lines meet at its edges.
    const auto isLine = [](float place) { return place - std::floor(place) < LINE; };
    const bool isDrawn = isLine(x / WIDTH + y / HEIGHT + shake) || isLine(x / WIDTH - y / HEIGHT + shake);
    return isDrawn ? 0.42f : Wool(x, y);
}

float Bands(float x, float y) {
    constexpr float STEP = 0.25f;
    const float place = std::fmod(y, STEP);
    // A dark band of 5 cm, 2 cm of plain wool and a thin line of 1 cm.
    const bool isDark = place < 0.05f || (place > 0.07f && place < 0.08f);
    return isDark ? 0.55f * Wool(x, y) : Wool(x, y);
}

float Braid(float x, float y) {
    constexpr float STRAND = PATTERN_SIZE / 100;
    // The offset falls and rises again within each strand's height, which bends the stripes into a
    // zigzag. The sine then makes them dark at their edges and light in the middle.
    const float slant = std::fmod(x + std::abs(std::fmod(y, STRAND) - STRAND / 2), STRAND) / STRAND;
    return 0.8f + 0.2f * std::sin(slant * std::numbers::pi_v<float>) * Wool(x, y);
}

// A second value is the size where it isn't PATTERN_SIZE, and must match the one the function
// works with.
const std::map<std::string, Pattern> PATTERNS{
    {"planks", {Planks}},      {"herringbone", {Herringbone}}, {"tiles", {Tiles}},
    {"bricks", {Bricks}},      {"stripes", {Stripes}},         {"plaster", {Plaster}},
    {"grain", {WoodGrain, 1}}, {"weave", {Weave, WEAVE_SIZE}}, {"speckles", {Speckles, 1}},
    {"veins", {Veins}},        {"diamonds", {Diamonds}},       {"bands", {Bands}},
    {"braid", {Braid}}};

}  // namespace

bool IsPattern(const std::string& name) {
    return PATTERNS.contains(name);
}

// Throws for an unknown name, as drawing does, so IsPattern() has to be asked first.
float PatternSize(const std::string& name) {
    return PATTERNS.at(name).size;
}

static Picture Draw(const std::string& name, const Color& color, Picture large, float share) {
    const Pattern& pattern = PATTERNS.at(name);
    // One scale for both directions, taken from the width, so the pattern isn't stretched when the
    // picture is wider than high. Samples lie in the middle of their cells and so stay inside the
    // pattern's size.
    const float metres = pattern.size * share / static_cast<float>(large.width);
    for (int y = 0; y < large.height; ++y) {
        for (int x = 0; x < large.width; ++x) {
            large.At(x, y) = Scaled(color, pattern.light((static_cast<float>(x) + 0.5f) * metres,
                                                         (static_cast<float>(y) + 0.5f) * metres));
        }
    }
    return Shrink(large, SAMPLES);
}

Picture DrawPattern(const std::string& name, const Color& color, int size) {
    return Draw(name, color, {size * SAMPLES, size * SAMPLES}, 1);
}

Picture DrawPatternTile(const std::string& name, const Color& color, int width) {
    // For a width of 300 this paints 600 by 400 samples, which shrink to 300 by 200. The share
    // shows half of the pattern's size across, so this picture isn't meant to repeat.
    return Draw(name, color, {width * SAMPLES, width * 2 / 3 * SAMPLES}, 0.5f);
}

Picture DrawRoughness(int size) {
    // Whole numbers of waves, so the neighbour beyond the last pixel is the first one again.
    const auto height = [](float x, float y) { return Cloudy(x, y, 110, 110) + 0.5f * Cloudy(x, y, 47, 47); };
    const float step = 1 / static_cast<float>(size);
    Picture picture(size, size);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const float left = static_cast<float>(x) * step, top = static_cast<float>(y) * step;
            const float here = height(left, top);
            // Green points up, where rows go down.
            const engine::Vector3 normal =
                engine::Vector3{here - height(left + step, top), height(left, top + step) - here, 0.6f}
                    .Normalized();
            // Directions from -1 to 1 are stored as 0 to 1, so a flat spot becomes 0.5, 0.5, 1.
            picture.At(x, y) = {0.5f + normal.x / 2, 0.5f + normal.y / 2, 0.5f + normal.z / 2, 1};
        }
    }
    return picture;
}

Picture DrawSky(const Sky& sky, int width) {
    constexpr auto PI = static_cast<float>(std::numbers::pi);
    // A unit vector from two angles in radians. Turn 0 looks along z, which is the middle of the
    // picture.
    const auto direction = [](float height, float turn) {
        return engine::Vector3{std::cos(height) * std::sin(turn), std::sin(height),
                               std::cos(height) * std::cos(turn)};
    };
    const engine::Vector3 sun = direction(sky.sunHeight * PI / 180, sky.sunTurn * PI / 180);
    Picture picture(width, width / 2);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const float across = (static_cast<float>(x) + 0.5f) / static_cast<float>(width);
            const float down = (static_cast<float>(y) + 0.5f) / static_cast<float>(picture.height);
            const float height = (0.5f - down) * PI;
            const engine::Vector3 view = direction(height, (across - 0.5f) * 2 * PI);
            if (height < 0) {  // ground, a little darker than the haze above it
                // Height is in radians: the ground starts at 0.9 of the horizon's light and
                // reaches 0.55 about 20 degrees further down.
                picture.At(x, y) = Scaled(sky.horizon, std::max(0.55f, 0.9f + height));
                continue;
            }
            // The exponent brings the upper colour down early: at 30 degrees it already has a
            // share of 0.68. The ground is dealt with above, since a negative sine would give no
            // number here.
            Color color = Color::Lerp(sky.horizon, sky.top, std::pow(std::sin(height), 0.55f));
            const float cloud = 0.6f * Cloudy(across, down, 8, 10) + 0.4f * Cloudy(across, down, 21, 26);
            // Noise below 0.52 leaves the sky clear, 0.62 gives a cloud of 0.24, and 0.7 is the
            // most.
            color = Color::Lerp(color, sky.horizon, std::clamp((cloud - 0.52f) * 2.4f, 0.f, 0.7f));
            // The high power keeps the glow narrow: 10 degrees from the sun about 0.4 is left. The
            // factor below makes the innermost 5 degrees or so entirely the sun's colour, over the
            // clouds too.
            const float glow = std::pow(std::max(0.f, engine::Vector3::Dot(view, sun)), 60.f);
            picture.At(x, y) = Color::Lerp(color, sky.sun, std::min(1.f, glow * 1.3f));
        }
    }
    return picture;
}

}  // namespace cloud
