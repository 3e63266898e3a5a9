// A flat render, over the whole screen.
#pragma once

#include "app/render/viewing/closer_look.h"
#include "app/render/viewing/render_controls.h"
#include "app/ui/events/zoom_mode.h"
#include "app/ui/popups/popup.h"

namespace app {

// Opens empty; the picture follows as UIEvents::OnPopupImageSetImage. Buttons enlarge a small one until it
// fills the screen; fingers bring any nearer. The third of the opener's arguments is the id of its project.
class PopupImage final : public Popup {
public:
    void Build() override;
    void Populate(const Options& args) override;
    void PopupClose() override;
    engine::Control* First() const override { return closeButton.Get(); }

    void OnAfterFrame() override;  // follows the window

private:
    void SetImage(const engine::Shared<engine::Texture>& texture, const std::string& textureName,
                  bool rescale);
    void CalculateUIZoom();
    void OnZoomButtonPressed(ZoomMode zoomMode);
    void ResizeImage(engine::Vector2 size);

    engine::Ref<RenderControls> controls;
    engine::Ref<engine::RectTransform> frame;
    engine::Ref<engine::Image> image;
    engine::Ref<CloserLook> closerLook;
    engine::Ref<engine::SceneObject> _zoomView;
    engine::Vector2 pictureSize, fittedTo, _uiImageMinSize, _uiImageMaxSize, _uiImageSize;
};

}  // namespace app
