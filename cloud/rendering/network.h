// A trained network that takes the noise out of pictures: Open Image Denoise's, which oneDNN runs.
#pragma once

#include <functional>
#include <vector>

namespace cloud::rendering {

// Up to, but without, its right and bottom.
struct Area {
    int left, top, right, bottom;

    int Width() const { return right - left; }
    int Height() const { return bottom - top; }
    Area Wider(int by) const { return {left - by, top - by, right + by, bottom + by}; }
    Area Twice() const { return {2 * left, 2 * top, 2 * right, 2 * bottom}; }
    Area Half() const { return {left >> 1, top >> 1, (right + 1) >> 1, (bottom + 1) >> 1}; }
};

// So many numbers for each pixel of an area, row by row. Where it reaches beyond the picture, they are 0.
class Layer {
public:
    Area picture, area;
    int depth;

    Layer(Area picture, Area area, int depth);

    float* At(int x, int y) {
        const auto pixel = size_t{1} * (y - area.top) * area.Width() + static_cast<size_t>(x - area.left);
        return &values[pixel * static_cast<size_t>(depth)];
    }
    const float* At(int x, int y) const { return const_cast<Layer*>(this)->At(x, y); }

private:
    std::vector<float> values;
};

// Writes what the network is told of a pixel: its light, the surface's colour and its normal, all from 0
// to 1.
using Look = std::function<void(int x, int y, float* numbers)>;

// The light of each pixel without noise. The picture's sides are multiples of 16.
Layer RunNetwork(int width, int height, const Look& look, int threads);

}  // namespace cloud::rendering
