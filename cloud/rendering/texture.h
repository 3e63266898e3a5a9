// A picture on a surface or in the sky, which repeats without end.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/host.h"
#include "engine/math/color.h"
#include "engine/math/vector.h"

namespace cloud::rendering {

float Linear(float channel);  // light of an sRGB channel
engine::Vector3 Linear(const engine::Color& color);

class Texture {
public:
    enum class Kind { Colors, Directions };

    // Four bytes a pixel, rows from the bottom.
    Texture(int width, int height, engine::Bytes pixels, Kind kind);
    // Of a file as the catalogue holds them; nothing when it can't be read.
    static std::shared_ptr<const Texture> Read(const engine::Bytes& file, Kind kind);
    // Colours or directions of a square whose sides run from 0 to 1.
    static std::shared_ptr<const Texture> Paint(int side, Kind kind,
                                                const std::function<engine::Vector3(float x, float y)>& at);

    // Light, or a direction whose parts run from -1 to 1.
    engine::Vector3 At(engine::Vector2 place) const;
    engine::Vector3 Mean() const;

private:
    int width, height;
    engine::Bytes pixels;
    const float* values;  // of each byte
};

}  // namespace cloud::rendering
