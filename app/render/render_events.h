// Renders that were ordered, and the viewers that show pictures.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/core/hub_event.h"
#include "engine/graphics/texture.h"

namespace app {

class RenderQueue_UIElement;
struct RenderButtonJson;
struct RenderState;

namespace UIEvents {

using Text = const std::string&;
using FileBytes = const std::vector<uint8_t>&;
using Picture = const engine::Shared<engine::Texture>&;

// A render was started.
HUB_EVENT(ApplyRender, (const std::shared_ptr<RenderState>& renderState,
                        const std::shared_ptr<RenderButtonJson>& renderButton));
HUB_EVENT(AddRendersToQueue, ());     // read the queue again
HUB_EVENT(RenderGone, (Text jobId));  // it was given up, or deleted elsewhere
HUB_EVENT(RemoveRenderFromQueue, (engine::Ref<RenderQueue_UIElement> renderQueueUIElement));

HUB_EVENT(SetImage360ViewerTexture360, (Picture texture, Text textureName));
HUB_EVENT(SetNativeImage360Viewer, (FileBytes textureBytes, Text textureName, bool isRaw));
HUB_EVENT(SetImage360ViewerProjectId, (Text projectId));
HUB_EVENT(SetImageViewerProjectId, (Text projectId));
inline HubEvent<void(Picture texture, Text textureName, bool rescale)> OnPopupImageSetImage;
inline void Trigger_PopupImageSetImage(Picture texture, Text textureName) {
    OnPopupImageSetImage.Raise(texture, textureName, true);
}
HUB_EVENT_NAMED(OnShowPopupNativeImage, Trigger_PopupNativeImage,
                (FileBytes textureBytes, Text textureName, bool isRaw));

}  // namespace UIEvents

}  // namespace app
