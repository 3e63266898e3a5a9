// The small picture of a render: its stored one, or else what the service has made of it. Of a raw picture it
// is stored then, as its record knows from that moment on.
#pragma once

#include <memory>

#include "app/catalogue/assets/thumbnail.h"

namespace app {

struct RenderButtonJson;

void GetRenderThumbnail(const std::shared_ptr<RenderButtonJson>& render, ThumbnailReady onReady);

}  // namespace app
