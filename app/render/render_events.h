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

using FileBytes = const std::vector<uint8_t>&;
using Picture = const engine::Shared<engine::Texture>&;

// A render was started.
HUB_EVENT(ApplyRender, (const std::shared_ptr<RenderState>& renderState,
                        const std::shared_ptr<RenderButtonJson>& renderButton));
HUB_EVENT(AddRendersToQueue, ());                   // read the queue again
HUB_EVENT(RenderGone, (const std::string& jobId));  // it was given up, or deleted elsewhere
HUB_EVENT(RemoveRenderFromQueue, (engine::Ref<RenderQueue_UIElement> renderQueueUIElement));

HUB_EVENT(SetImage360ViewerTexture360, (Picture texture, const std::string& textureName));
HUB_EVENT(SetImage360ViewerProjectId, (const std::string& projectId));
HUB_EVENT(SetImageViewerProjectId, (const std::string& projectId));
inline HubEvent<void(Picture texture, const std::string& textureName, bool rescale)> OnPopupImageSetImage;
inline void Trigger_PopupImageSetImage(Picture texture, const std::string& textureName) {
    OnPopupImageSetImage.Raise(texture, textureName, true);
}
HUB_EVENT_NAMED(OnShowPopupNativeImage, Trigger_PopupNativeImage,
                (FileBytes textureBytes, const std::string& textureName, bool isRaw));

}  // namespace UIEvents

}  // namespace app
