// Raw pictures for tests.
#pragma once

#include <zlib.h>

#include <cstring>
#include <functional>
#include <glm/gtc/packing.hpp>
#include <string>

#include "engine/host.h"

namespace app::test {

// An OpenEXR file with as much light in each point as the function says, from the upper left; grey, or else
// with half as much red and no blue.
struct RawPicture {
    int width, height;
    std::function<float(int x, int y)> light;
    bool isPacked = true, isGrey = false;

    // Writes the header, a table with one entry for each block, and then the blocks. The bytes
    // gather in the mutable member file, which is emptied first, so repeated calls don't append to
    // one another.
    engine::Bytes File() const {
        file.clear();
        Add<uint32_t>(20000630);
        Add<uint32_t>(2);
        const std::string channels = isGrey ? "Y" : "BGR";
        // Each channel takes 18 bytes: a letter, its closing zero and four numbers of 4 bytes. One
        // more zero ends the list, so BGR needs 3 * 18 + 1 = 55 and Y needs 19.
        AddAttribute("channels", "chlist", static_cast<uint32_t>(channels.size() * 18 + 1));
        for (const char channel : channels) {
            AddText(std::string(1, channel));
            for (const int32_t value : {1, 0, 1, 1}) Add(value);
        }
        AddText("");
        AddAttribute("compression", "compression", 1);
        Add<uint8_t>(isPacked ? 3 : 0);
        AddAttribute("dataWindow", "box2i", 16);
        // Both ends are included and the window doesn't begin at zero, so a reader has to subtract
        // its origin. A picture of 4 x 20 gets columns 5 to 8 and lines -7 to 12.
        for (const int32_t value : {5, -7, width + 4, height - 8}) Add(value);
        AddText("");

        const int linesAtOnce = isPacked ? 16 : 1;
        // The table has its proper length but holds zeros, so it can't be used to find a block. 20
        // packed lines make two entries, for blocks of 16 and 4 lines.
        for (int y = 0; y < height; y += linesAtOnce) Add<uint64_t>(0);
        for (int y = 0; y < height; y += linesAtOnce) AddLines(y, std::min(y + linesAtOnce, height));
        return file;
    }

private:
    // Copies the number as it lies in memory. OpenEXR wants the low byte first, so the file is
    // right on little-endian machines.
    template <class Number>
    void Add(Number number) const {
        const auto* bytes = reinterpret_cast<const uint8_t*>(&number);
        file.insert(file.end(), bytes, bytes + sizeof number);
    }
    void AddText(const std::string& text) const {
        file.insert(file.end(), text.c_str(), text.c_str() + text.size() + 1);
    }
    void AddAttribute(const char* name, const char* type, uint32_t length) const {
        AddText(name);
        AddText(type);
        Add(length);
    }

    void AddLines(int from, int to) const {
        engine::Bytes lines;
        for (int y = from; y < to; ++y) {
            // The shares stand in the order of the channels in the header, blue, green and red.
            // Each line holds all its points of one channel before those of the next.
            for (const float share : isGrey ? std::vector<float>{1} : std::vector<float>{0, 1, 0.5f}) {
                for (int x = 0; x < width; ++x) {
                    const uint16_t half = glm::packHalf1x16(light(x, y) * share);
                    lines.insert(lines.end(), {static_cast<uint8_t>(half), static_cast<uint8_t>(half >> 8)});
                }
            }
        }
        if (isPacked) lines = Packed(lines);
        // Lines are counted from the top of the data window, so the first block starts at -7 and
        // the second packed one at 9.
        Add<int32_t>(from - 7);
        Add(static_cast<uint32_t>(lines.size()));
        file.insert(file.end(), lines.begin(), lines.end());
    }

    static engine::Bytes Packed(const engine::Bytes& lines) {
        engine::Bytes sorted;
        // The low bytes of all numbers come first, then the high ones, which brings similar bytes
        // together for the compression.
        for (const size_t first : {0, 1}) {
            for (size_t i = first; i < lines.size(); i += 2) sorted.push_back(lines[i]);
        }
        // Going backwards, each byte still finds its predecessor unchanged. 10, 12, 15 becomes 10,
        // 130, 131; going forwards would subtract differences from values.
        for (size_t i = sorted.size() - 1; i > 0; --i)
            sorted[i] = static_cast<uint8_t>(sorted[i] - sorted[i - 1] + 128);
        uLongf size = compressBound(sorted.size());
        engine::Bytes packed(size);
        compress(packed.data(), &size, sorted.data(), sorted.size());
        packed.resize(size);
        // A block that doesn't shrink is stored as it was, neither sorted nor turned into
        // differences. Its full length tells a reader so.
        return packed.size() < lines.size() ? packed : lines;
    }

public:
    mutable engine::Bytes file = {};  // so far
};

}  // namespace app::test
