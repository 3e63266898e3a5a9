// The small picture of a render: its stored one, or else what the service has made of it.
#pragma once

#include "app/catalogue/assets/thumbnail.h"

namespace app {

struct RenderButtonJson;

void GetRenderThumbnail(const RenderButtonJson& render, ThumbnailReady onReady);

}  // namespace app
