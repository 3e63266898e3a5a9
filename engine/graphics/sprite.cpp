/*
 * Makes sprites that cover a whole texture or a given area of it.
 */
#include "engine/graphics/sprite.h"

namespace engine {

// The size is read through `texture`, which is initialised before `area`; `picture` is already
// moved from. It must not be null.
Sprite::Sprite(Shared<Texture> picture)
    : texture(std::move(picture)),
      area{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())} {}

Sprite::Sprite(Shared<Texture> picture, Rect area, Vector2 pivot)
    : texture(std::move(picture)), area(area), pivot(pivot) {}

}  // namespace engine
