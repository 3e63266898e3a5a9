/*
 * Keeps pictures as four bytes a pixel and turns bytes into light or directions only when they are
 * looked up. Read, for the catalogue's files, and Paint, for computed patterns, both end in the
 * constructor, which picks the table of 256 values for the kind. At blends the four nearest texels
 * and goes on at the opposite edge; Mean averages the whole picture through the same table.
 */
#include "cloud/rendering/texture.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "app/catalogue/assets/pvr_image.h"

namespace cloud::rendering {

using engine::Vector2;
using engine::Vector3;

namespace {

const float* ValuesOf(Texture::Kind kind) {
    using Values = std::array<float, 256>;
    static const auto make = [](float (*valueOf)(float)) {
        Values values;
        for (size_t i = 0; i < values.size(); ++i) values[i] = valueOf(static_cast<float>(i) / 255);
        return values;
    };
    // Both tables are filled once and last until the program ends, so textures can keep bare
    // pointers to them. Byte 128 becomes 0.004 as a direction's part, not exactly 0.
    static const Values light = make(Linear), parts = make([](float share) { return share * 2 - 1; });
    return (kind == Texture::Kind::Colors ? light : parts).data();
}

// The column left of a place, and how far it lies from that column's middle to the next one's.
std::pair<int, float> Column(float place, int count) {
    const float at = (place - std::floor(place)) * static_cast<float>(count) - 0.5f, left = std::floor(at);
    // With 4 columns, place 0.1 lies at -0.1: that is column -1, with a share of 0.9 for column 0.
    // At turns -1 into the last column.
    return {static_cast<int>(left), at - left};
}

}  // namespace

float Linear(float channel) {
    return channel <= 0.04045f ? channel / 12.92f : std::pow((channel + 0.055f) / 1.055f, 2.4f);
}
Vector3 Linear(const engine::Color& color) {
    return {Linear(color.r), Linear(color.g), Linear(color.b)};
}

Texture::Texture(int width, int height, engine::Bytes pixels, Kind kind)
    : width(width), height(height), pixels(std::move(pixels)), values(ValuesOf(kind)) {}

std::shared_ptr<const Texture> Texture::Read(const engine::Bytes& file, Kind kind) {
    const auto picture = app::PVRImage::ToTexture(file, false);
    if (!picture || picture->Pixels().empty()) return nullptr;
    return std::make_shared<Texture>(picture->Width(), picture->Height(), picture->Pixels(), kind);
}

std::shared_ptr<const Texture> Texture::Paint(int side, Kind kind,
                                              const std::function<Vector3(float x, float y)>& at) {
    engine::Bytes pixels;
    pixels.reserve(size_t{4} * side * side);
    const float step = 1 / static_cast<float>(side);
    for (int i = 0; i < side * side; ++i) {
        const Vector3 texel =
            at((static_cast<float>(i % side) + 0.5f) * step, (static_cast<float>(i / side) + 0.5f) * step);
        for (int part = 0; part < 3; ++part) {
            // Colours are taken as sRGB shares, not as light: 0.5 is stored as 128, which At gives
            // back as about 0.22.
            const float share = kind == Kind::Colors ? texel[part] : (texel[part] + 1) / 2;
            pixels.push_back(static_cast<uint8_t>(std::lround(std::clamp(share, 0.f, 1.f) * 255)));
        }
        pixels.push_back(255);
    }
    return std::make_shared<Texture>(side, side, std::move(pixels), kind);
}

Vector3 Texture::At(Vector2 place) const {
    const auto [x, right] = Column(place.x, width);
    const auto [y, up] = Column(place.y, height);
    const auto at = [&](int column, int row) {
        column = column < 0 ? width - 1 : column == width ? 0 : column;
        row = row < 0 ? height - 1 : row == height ? 0 : row;
        // The size_t comes first so that the product of row and width can't overflow an int.
        const uint8_t* texel = &pixels[(size_t{1} * row * width + column) * 4];
        return Vector3{values[texel[0]], values[texel[1]], values[texel[2]]};
    };
    return (at(x, y) * (1 - right) + at(x + 1, y) * right) * (1 - up) +
           (at(x, y + 1) * (1 - right) + at(x + 1, y + 1) * right) * up;
}

Vector3 Texture::Mean() const {
    Vector3 sum;
    for (size_t i = 0; i + 3 < pixels.size(); i += 4)
        sum += {values[pixels[i]], values[pixels[i + 1]], values[pixels[i + 2]]};
    return sum / static_cast<float>(pixels.size() / 4);
}

}  // namespace cloud::rendering
