// The small picture of a render: its stored one, or else what the service has made of it.
#pragma once

#include <functional>
#include <memory>

#include "engine/graphics/sprite.h"
#include "engine/time/promise.h"

namespace app {

struct RenderButtonJson;

// Null when there is none to be had, or when nobody wants it any more once its turn has come.
engine::Promise<engine::Shared<engine::Sprite>> GetRenderThumbnail(
    const std::shared_ptr<RenderButtonJson>& render, std::function<bool()> isWanted);

}  // namespace app
