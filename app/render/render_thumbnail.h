// The small picture of a render. The first time that it is asked for it is made of the render itself, and
// stored.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "app/core/service.h"
#include "engine/graphics/sprite.h"
#include "engine/time/promise.h"

namespace app {

struct RenderButtonJson;

class RenderThumbnails : public Service<RenderThumbnails> {
public:
    using Render = std::shared_ptr<RenderButtonJson>;
    using Thumbnail = engine::Promise<engine::Shared<engine::Sprite>>;

    Thumbnail Get(const Render& render);  // null or rejected when there is none to be had

private:
    std::map<std::string, Thumbnail> making;  // by job
};

}  // namespace app
