// Stands around a panorama that is looked at from inside, and puts it on the sphere around the camera.
#pragma once

#include "app/render/viewing/render_controls.h"
#include "app/ui/pages/view_overlay.h"

namespace app {

// The camera's mode opens it, see Image360ViewerCameraController. The picture follows as
// UIEvents::OnSetImage360ViewerTexture360. Popups and panels that are open step aside, and are back when it
// is left.
class Image360ViewerModeUI final : public ViewOverlay {
public:
    void OnCreated() override;
    void OnFrame() override;

private:
    void SetImage360Mode(bool isVisible);
    engine::Button& Build(engine::build::Piece place) override;
    void Set360Image(const engine::Shared<engine::Texture>& texture, const std::string& textureName);

    engine::Ref<RenderControls> controls;
    engine::Ref<engine::SceneObject> panoramicHandIcon;  // until people have found out that they can turn
};

}  // namespace app
