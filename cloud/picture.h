// Small pictures of products and materials, drawn in software.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "cloud/shapes.h"
#include "engine/math/color.h"

namespace cloud {

struct Picture {
    Picture(int width, int height)
        : width(width), height(height), pixels(width * height, engine::Color::Clear()) {}
    engine::Color& At(int x, int y) { return pixels[y * width + x]; }  // rows from the top
    const engine::Color& At(int x, int y) const { return pixels[y * width + x]; }

    int width, height;
    std::vector<engine::Color> pixels;
};

// What a finish looks like; the picture repeats after so many metres.
struct Look {
    Picture picture;
    float size = 1;
};

// What stands on something has a soft shadow there.
Picture DrawProduct(const Mesh& mesh, const std::vector<Look>& finishes, bool stands);
// So many pictures of a whole turn, all at the same scale.
std::vector<Picture> DrawTurn(const Mesh& mesh, const std::vector<Look>& finishes, bool stands, int count);
// Each pixel becomes the mean of samples × samples old ones.
Picture Shrink(const Picture& picture, int samples);

// A brand's icon: a disc with upright bars that grow to the right.
struct BrandMark {
    engine::Color color;
    int bars = 1;
};
Picture DrawMark(const BrandMark& mark);
Picture DrawSwatch(const engine::Color& color, int size);
std::string WritePng(const Picture& picture);

}  // namespace cloud
