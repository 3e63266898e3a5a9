/*
 * Draws meshes without a graphics card, as well as plain swatches and brand marks, and encodes
 * pictures as PNG. DrawProduct() and DrawTurn() both lead to Draw(), which first measures the
 * views together and then paints each with DrawMesh(). That projects the corners with Seen() and
 * hands triangles to a Canvas, whose depths decide which surface shows. Things that stand get a
 * blurred shadow laid beneath them. Finer pictures pass through Shrink() at the end to smooth
 * their edges.
 */
#include "cloud/picture.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <stdexcept>

namespace cloud {

namespace {

using engine::Color;
using engine::Vector3;

constexpr int SIZE = 320;
constexpr int SAMPLES = 2;  // in each direction of a pixel
// A share of the picture on each side, which leaves 0.84 of it to what is drawn.
constexpr float MARGIN = 0.08f;
constexpr int SOFTNESS = 5;  // pixels to each side
const Color SHADOW{0.09f, 0.13f, 0.18f, 0.24f};

// Seen from the front's left and a little above, as a catalogue shows its furniture.
const Vector3 TO_VIEWER = Vector3{-0.62f, 0.52f, 1}.Normalized();
// These three directions are perpendicular and of length 1. Each is computed from those above it,
// so their order in the file matters.
const Vector3 RIGHT = Vector3::Cross(Vector3::Up(), TO_VIEWER).Normalized();
const Vector3 UP = Vector3::Cross(TO_VIEWER, RIGHT);
const Vector3 TO_LIGHT = Vector3{-0.25f, 1, 0.55f}.Normalized();
const Vector3 FALL{0.22f, -1, 0.04f};  // the way of shadows, to where the viewer sees them

// Distances along the viewer's own axes, without perspective: things don't get smaller further
// away, and a larger z is nearer.
Vector3 Seen(Vector3 point) {
    return {Vector3::Dot(point, RIGHT), Vector3::Dot(point, UP), Vector3::Dot(point, TO_VIEWER)};
}

// From 0.74 for what faces away from the light to 1.08 for what faces it, so colours have to be
// limited afterwards.
float LightOn(Vector3 normal) {
    return 0.74f + 0.34f * std::max(0.f, Vector3::Dot(normal, TO_LIGHT));
}

struct Corner {
    Vector3 place;  // in pixels, with the depth towards the viewer as z
    float light;
    engine::Vector2 texture;
};

const Color& ColorAt(const Look& look, engine::Vector2 texture) {
    const auto pixel = [&](float place, int count) {
        // The picture repeats after look.size. Thanks to floor() this holds below zero too: -0.25
        // of a size gives 0.75.
        const float share = place / look.size - std::floor(place / look.size);
        // Rounding can make the share exactly 1, which would be a pixel beyond the last.
        return std::min(static_cast<int>(share * static_cast<float>(count)), count - 1);
    };
    return look.picture.At(pixel(texture.x, look.picture.width), pixel(texture.y, look.picture.height));
}

// Depths start at the lowest number, so the first surface on a pixel always passes the comparison.
class Canvas {
public:
    explicit Canvas(int size)
        : picture(size, size), depths(size * size, std::numeric_limits<float>::lowest()) {}

    void Fill(const std::array<Corner, 3>& corners, const Look& look) {
        const Vector3 a = corners[0].place, b = corners[1].place, c = corners[2].place;
        // Twice the area, negative when the corners run the other way round. The weights are
        // divided by it, so the sign cancels out and triangles are drawn from both sides.
        const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        // Seen from its edge a triangle covers nothing, and the divisions below would fail.
        if (std::abs(area) < 1e-6f) return;
        // The pixels that the triangle can touch, cut to the picture. One outside gives an empty
        // range. The width serves for rows too, since the canvas is square.
        const auto range = [&](float p, float q, float r) {
            return std::pair{std::max(0, static_cast<int>(std::min({p, q, r}))),
                             std::min(picture.width - 1, static_cast<int>(std::max({p, q, r})))};
        };
        const auto [left, right] = range(a.x, b.x, c.x);
        const auto [top, bottom] = range(a.y, b.y, c.y);
        for (int y = top; y <= bottom; ++y) {
            for (int x = left; x <= right; ++x) {
                const float px = static_cast<float>(x) + 0.5f, py = static_cast<float>(y) + 0.5f;
                // The weights of the second and third corner; the first gets the rest. At the
                // second corner v is 1 and w is 0, and a negative weight means outside.
                const float v = ((px - a.x) * (c.y - a.y) - (py - a.y) * (c.x - a.x)) / area;
                const float w = ((b.x - a.x) * (py - a.y) - (b.y - a.y) * (px - a.x)) / area;
                if (v < 0 || w < 0 || v + w > 1) continue;
                const float depth = a.z + (b.z - a.z) * v + (c.z - a.z) * w;
                float& nearest = depths[y * picture.width + x];
                // At equal depth the surface drawn first stays, so an edge shared by two triangles
                // isn't painted twice.
                if (depth <= nearest) continue;
                nearest = depth;
                const float light =
                    corners[0].light * (1 - v - w) + corners[1].light * v + corners[2].light * w;
                const Color& color = ColorAt(
                    look, corners[0].texture * (1 - v - w) + corners[1].texture * v + corners[2].texture * w);
                picture.At(x, y) = {std::min(1.f, color.r * light), std::min(1.f, color.g * light),
                                    std::min(1.f, color.b * light), color.a};
            }
        }
    }

    const Picture& Result() const { return picture; }

private:
    Picture picture;
    std::vector<float> depths;
};

// What must fit into a picture, as the viewer sees it.
struct Extent {
    // Begins inside out, so that the first point replaces both.
    Vector3 low = Vector3::One() * 1e9f, high = Vector3::One() * -1e9f;

    void Add(const Mesh& mesh) {
        for (const auto& faces : mesh.finishes) {
            for (const Triangle& triangle : faces) {
                for (const Vertex& vertex : triangle) {
                    low = Vector3::Min(low, Seen(vertex.position));
                    high = Vector3::Max(high, Seen(vertex.position));
                }
            }
        }
    }
};

Picture DrawMesh(const Mesh& mesh, const std::vector<Look>& finishes, const Extent& shown, int samples) {
    const auto pixels = static_cast<float>(SIZE * samples);
    // The larger of width and height decides, so the proportions stay. With 2 samples, 537.6 of
    // 640 pixels are filled: something 2 wide and 1 high gets 268.8 pixels for each unit.
    const float scale =
        pixels * (1 - 2 * MARGIN) / std::max(shown.high.x - shown.low.x, shown.high.y - shown.low.y);
    const Vector3 middle = (shown.low + shown.high) * 0.5f;

    Canvas canvas(SIZE * samples);
    for (size_t finish = 0; finish < mesh.finishes.size(); ++finish) {
        for (const Triangle& triangle : mesh.finishes[finish]) {
            std::array<Corner, 3> corners;
            for (size_t i = 0; i < 3; ++i) {
                const Vector3 seen = (Seen(triangle[i].position) - middle) * scale;
                // Rows count downwards while the viewer's up is positive, hence the minus.
                corners[i] = {{pixels / 2 + seen.x, pixels / 2 - seen.y, seen.z},
                              LightOn(triangle[i].normal),
                              triangle[i].texture};
            }
            // Looks belong to the mesh's finishes by index; at() throws when there are too few.
            canvas.Fill(corners, finishes.at(finish));
        }
    }
    return Shrink(canvas.Result(), samples);
}

// Takes the mesh by value, so the caller's stays as it was.
template <class Change>
Mesh Changed(Mesh mesh, const Change& change) {
    for (auto& faces : mesh.finishes) {
        for (Triangle& triangle : faces) std::for_each(triangle.begin(), triangle.end(), change);
    }
    return mesh;
}

// About the upright line through the origin.
Mesh Turned(const Mesh& mesh, float angle) {
    // Normals turn with the positions, so the light keeps coming from the same side while the
    // thing turns. A quarter turn takes x = 1 to z = -1.
    const auto turn = [cosine = std::cos(angle), sine = std::sin(angle)](Vector3& one) {
        one = {one.x * cosine + one.z * sine, one.y, one.z * cosine - one.x * sine};
    };
    return Changed(mesh, [&turn](Vertex& vertex) {
        turn(vertex.position);
        turn(vertex.normal);
    });
}

// On the floor.
Mesh ShadowOf(const Mesh& mesh) {
    // Each point slides along FALL until its height is 0: one at height 2 moves by 0.44 in x and
    // 0.08 in z. What touches the floor stays in place.
    return Changed(mesh, [](Vertex& vertex) { vertex.position += FALL * vertex.position.y; });
}

// Each pixel's, the mean of those around it.
std::vector<float> SoftOpacity(const Picture& shadow) {
    std::vector<float> opacity;
    for (const Color& color : shadow.pixels) opacity.push_back(color.a);
    const auto soften = [&opacity](int first, int step, int count) {  // a row or a column
        // sums[i] is the total of the first i values, so a window's total is one subtraction,
        // however wide it is. Having them first also allows overwriting the opacity in place.
        std::vector<float> sums{0};
        for (int i = 0; i < count; ++i) sums.push_back(sums.back() + opacity[first + i * step]);
        for (int i = 0; i < count; ++i) {
            const int from = std::max(i - SOFTNESS, 0), to = std::min(i + SOFTNESS + 1, count);
            // The divisor stays 11 at the edges, where fewer pixels are summed, so what lies
            // outside counts as clear.
            opacity[first + i * step] = (sums[to] - sums[from]) / (2 * SOFTNESS + 1);
        }
    };
    // Blurring twice gives a softer slope than one mean, which would fade in a straight line.
    for (int round = 0; round < 2; ++round) {
        for (int y = 0; y < shadow.height; ++y) soften(y * shadow.width, 1, shadow.width);
        for (int x = 0; x < shadow.width; ++x) soften(x, shadow.width, shadow.height);
    }
    return opacity;
}

void Underlay(Picture& picture, const Picture& shadow) {
    const std::vector<float> dark = SoftOpacity(shadow);
    for (size_t i = 0; i < dark.size(); ++i) {
        Color& color = picture.pixels[i];
        // The shadow only shows through what the picture leaves open. At an edge of opacity 0.5
        // over a shadow of 0.24, below is 0.12 and the result 0.62, with 0.19 of the shadow's
        // colour. Both pictures must have the same size.
        const float below = dark[i] * (1 - color.a), opacity = color.a + below;
        // Less than half a step of 255 would not be seen, and skipping it also avoids dividing by
        // 0 on empty pixels.
        if (below * 255 > 0.5f) color = Color::Lerp(color, SHADOW, below / opacity).WithAlpha(opacity);
    }
}

// The same thing from several sides, at one scale.
std::vector<Picture> Draw(const std::vector<Mesh>& views, const std::vector<Look>& finishes, bool stands) {
    // One dark look for each finish, since DrawMesh() expects as many. Its single pixel covers any
    // texture place.
    const std::vector<Look> dark(finishes.size(), {DrawSwatch(SHADOW, 1), 1});
    // Measured over all views and their shadows before the first is drawn, or the thing would
    // change its size from one picture to the next.
    Extent shown;
    for (const Mesh& mesh : views) {
        shown.Add(mesh);
        if (stands) shown.Add(ShadowOf(mesh));
    }
    std::vector<Picture> pictures;
    for (const Mesh& mesh : views) {
        pictures.push_back(DrawMesh(mesh, finishes, shown, SAMPLES));
        // One sample is enough here, because the shadow gets blurred anyway.
        if (stands) Underlay(pictures.back(), DrawMesh(ShadowOf(mesh), dark, shown, 1));
    }
    return pictures;
}

}  // namespace

Picture Shrink(const Picture& picture, int samples) {
    Picture small(std::max(1, picture.width / samples), std::max(1, picture.height / samples));
    for (int y = 0; y < small.height; ++y) {
        for (int x = 0; x < small.width; ++x) {
            Color sum{0, 0, 0, 0};
            for (int i = 0; i < samples * samples; ++i) {
                // The limits matter for a picture smaller than samples, which still gives one
                // pixel.
                const Color& sample = picture.At(std::min(x * samples + i % samples, picture.width - 1),
                                                 std::min(y * samples + i / samples, picture.height - 1));
                // Colours count by their opacity, so clear samples don't tint the edges: one
                // opaque red among three clear ones gives pure red with an opacity of 0.25.
                sum = {sum.r + sample.r * sample.a, sum.g + sample.g * sample.a, sum.b + sample.b * sample.a,
                       sum.a + sample.a};
            }
            // Without any opacity there is no colour to divide out.
            if (sum.a == 0) continue;
            small.At(x, y) = {sum.r / sum.a, sum.g / sum.a, sum.b / sum.a,
                              sum.a / static_cast<float>(samples * samples)};
        }
    }
    return small;
}

Picture DrawProduct(const Mesh& mesh, const std::vector<Look>& finishes, bool stands) {
    return Draw({mesh}, finishes, stands).front();
}

std::vector<Picture> DrawTurn(const Mesh& mesh, const std::vector<Look>& finishes, bool stands, int count) {
    std::vector<Mesh> views;
    // The last view stops one step before the full turn, which would repeat the first. With a
    // count of 8 they are 45 degrees apart.
    for (int i = 0; i < count; ++i)
        views.push_back(Turned(mesh, static_cast<float>(2 * std::numbers::pi * i / count)));
    return Draw(views, finishes, stands);
}

Picture DrawSwatch(const Color& color, int size) {
    Picture swatch(size, size);
    std::fill(swatch.pixels.begin(), swatch.pixels.end(), color);
    return swatch;
}

Picture DrawMark(const BrandMark& mark) {
    constexpr int WIDTH = 96, BAR = 7, GAP = 5;
    Picture icon(WIDTH * SAMPLES, WIDTH * SAMPLES);
    const float middle = WIDTH / 2.f;
    // The bars are centred as a group, without a gap after the last: 3 of them take 31 pixels and
    // begin at 32.5.
    const float left = middle - static_cast<float>(mark.bars * (BAR + GAP) - GAP) / 2;
    for (int row = 0; row < icon.height; ++row) {
        for (int column = 0; column < icon.width; ++column) {
            const float x = (static_cast<float>(column) + 0.5f) / SAMPLES,
                        y = (static_cast<float>(row) + 0.5f) / SAMPLES;
            if (std::hypot(x - middle, y - middle) > middle) continue;
            const float along = x - left;
            // Rounded down and not cut off, or places just left of the first bar would count as
            // bar 0.
            const int bar = static_cast<int>(std::floor(along / (BAR + GAP)));
            const bool isBar =
                bar >= 0 && bar < mark.bars && along - static_cast<float>(bar * (BAR + GAP)) < BAR;
            // Bars share a base at 66 and grow to the right: with 3 of them their tops are at 54,
            // 42 and 30.
            const float top = middle + 18 - 36 * static_cast<float>(bar + 1) / static_cast<float>(mark.bars);
            icon.At(column, row) = isBar && y > top && y < middle + 18 ? Color::White() : mark.color;
        }
    }
    return Shrink(icon, SAMPLES);
}

std::string WritePng(const Picture& picture) {
    std::vector<uint8_t> bytes;
    bytes.reserve(picture.pixels.size() * 4);
    for (const Color& color : picture.pixels) {
        for (const float channel : {color.r, color.g, color.b, color.a}) {
            // Channels must lie between 0 and 1, since larger values wouldn't fit into a byte. 0.5
            // becomes 128.
            bytes.push_back(static_cast<uint8_t>(std::lround(channel * 255)));
        }
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(picture.width);
    image.height = static_cast<png_uint_32>(picture.height);
    image.format = PNG_FORMAT_RGBA;
    // Prefers speed to the smallest result.
    image.flags = PNG_IMAGE_FLAG_FAST;
    png_alloc_size_t size = 0;
    std::string png;
    // The first round only measures.
    for (int round = 0; round < 2; ++round) {
        png.resize(size);
        // Given no memory, libpng only sets size, and the next round writes into a string of that
        // length. The row stride of 0 means rows follow each other without padding.
        if (!png_image_write_to_memory(&image, round ? png.data() : nullptr, &size, 0, bytes.data(), 0,
                                       nullptr)) {
            throw std::runtime_error(image.message);
        }
    }
    png.resize(size);
    return png;
}

}  // namespace cloud
