// What a client orders of one render, read from the command line that it sends along.
#pragma once

#include <cstdint>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>

namespace cloud {

// The renderer makes no larger ones either.
inline bool IsPictureSize(int width, int height) {
    constexpr int LONGEST_SIDE = 8192, MOST_PIXELS = 4096 * 2048;
    const auto isSide = [](int length) { return length > 0 && length <= LONGEST_SIDE; };
    return isSide(width) && isSide(height) && width * height <= MOST_PIXELS;
}

struct RenderOrder {
    std::string picture;  // the name that people give it, with ".jpg" or ".exr"
    int width = 0, height = 0, samplingLevel = 0;

    // Throws an std::invalid_argument that says what is wrong.
    explicit RenderOrder(const nlohmann::ordered_json& render);
    // Of one that was taken. Nothing when today's limits refuse it: it can't be made any more.
    static std::optional<RenderOrder> Stored(const nlohmann::ordered_json& render);

    std::string Name() const { return picture.substr(0, picture.size() - 4); }
    std::string Ending() const { return picture.substr(picture.size() - 4); }
    int SecondsAllowed() const;
};

}  // namespace cloud
