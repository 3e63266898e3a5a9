// The middle of a picture, for a frame of another shape.
#pragma once

#include <algorithm>

#include "engine/graphics/sprite.h"

namespace app {

// The shape is the frame's width divided by its height.
inline engine::Shared<engine::Sprite> CroppedTo(const engine::Sprite& picture, float shape) {
    const engine::Rect& all = picture.area;
    const engine::Vector2 size{std::min(all.width, all.height * shape),
                               std::min(all.height, all.width / shape)};
    const engine::Vector2 corner = all.Center() - size / 2;
    return engine::Shared<engine::Sprite>::Make(picture.texture,
                                                engine::Rect{corner.x, corner.y, size.x, size.y});
}

}  // namespace app
