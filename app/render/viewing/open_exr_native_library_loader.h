// Raw pictures: OpenEXR files, which hold light instead of colours. How bright it is shown is chosen later.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/graphics/texture.h"

namespace app {

// Files come from outside, so that nothing in them is believed. Whole pictures in lines can be read, packed
// as ZIP or not at all, with the channels R, G and B or a single Y.
class OpenExrNativeLibraryLoader {
public:
    // Reads the head of the file. Throws a std::runtime_error when that can't be, as reading on does.
    explicit OpenExrNativeLibraryLoader(engine::Bytes content);
    // The next lines, at least as many. False when all are there; until then the others are black.
    bool ReadMore(int lines);

    int OriginalImageWidth = 0, OriginalImageHeight = 0;

    engine::Shared<engine::Texture> CreateOriginalTexture(double exposure, double gamma) const;
    engine::Shared<engine::Texture> CreateResizeTexture(int width, int height, double exposure, double gamma);

private:
    using Half = uint16_t;  // a number of 16 bits
    struct Light {
        int width = 0, height = 0;
        std::vector<std::array<Half, 3>> pixels;  // from the upper left
    };
    struct Channel {
        size_t offset = 0;  // of its numbers, within a line
        bool isHalf = true;
    };

    void ReadPart();
    void ReadLine(const uint8_t* line, std::array<Half, 3>* pixels) const;
    static Light Reduce(const Light& light, int width, int height);
    static engine::Shared<engine::Texture> Develop(const Light& picture, double exposure, double gamma);

    engine::Bytes file;
    size_t at = 0;  // of the next lines
    int firstLine = 0, linesAtOnce = 1, linesLeft = 0;
    size_t lineSize = 0;
    std::array<Channel, 3> colors;
    Light original, reduced;
};

}  // namespace app
