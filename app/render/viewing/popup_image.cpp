/*
 * Shows a flat picture in a full-screen popup and keeps its size in step with the frame around it.
 * The picture comes by an event to which Populate subscribes; SetImage notes its pixel size,
 * CalculateUIZoom derives the smallest and the largest size from that, and ResizeImage applies the
 * one chosen. The frame can change at any time, so OnAfterFrame compares it with fittedTo and
 * works out the limits again.
 */
#include "app/render/viewing/popup_image.h"

#include <algorithm>

#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/render/render_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/pages/view_overlay.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;
using engine::Vector2;

void PopupImage::Build() {
    const Theme& theme = Theme::Current();
    Piece place = Element(Piece(Owner()).Box(theme.light), "Place").Stretch();
    place.Add<engine::SafeArea>();
    // The same sum as in RenderControls::HeightBelow without sliders, so the frame needs no
    // correction until those appear.
    const float margin = ViewOverlay::Margin(), bar = 44 + 2 * margin;
    Piece around = Element(place, "Frame").Stretch({margin, margin, bar, bar});
    frame = around.Rect();
    closerLook = Owner().Add<CloserLook>();
    image = Element(around, "Picture").Pin(Align::Center).Box(theme.white, {4}).Hidden();

    controls = RenderControls::Make(place);
    closeButton = controls->closeButton;

    Piece zoom = Column(place, "Zoom").Padding(3).Box(theme.white, Theme::Floating()).Hidden();
    zoom.Pin(Align::BottomRight, {-margin, margin});
    const auto add = [&](ZoomMode mode, const char* icon, const std::string& name) {
        Piece button = IconButton(zoom, icon, name);
        button.Get<engine::Button>().onClick.Add(this, [this, mode] { OnZoomButtonPressed(mode); });
    };
    add(ZoomMode::ZoomIn, "plus", Localized("BAR_22", "Acercar"));
    add(ZoomMode::ZoomOut, "minus", Localized("BAR_23", "Alejar"));
    _zoomView = zoom;
}

void PopupImage::Populate(const Options& args) {
    const auto setProject = [this](const std::string& projectId) { controls->SetProjectRelated(projectId); };
    setProject(OptionAt<std::string>(args, 4));
    UIEvents::OnSetImageViewerProjectId.Add(this, setProject);
    UIEvents::OnPopupImageSetImage.Add(
        this, [this](UIEvents::Picture texture, const std::string& textureName, bool rescale) {
            // SetImage reads the texture's width and height, so an event without a texture has to
            // end here and leaves the present picture as it is.
            if (texture) SetImage(texture, textureName, rescale);
        });
}

void PopupImage::PopupClose() {
    UIEvents::Trigger_PopupKill(PopupType::IMAGE);
}

// --- The picture ---

void PopupImage::SetImage(const engine::Shared<engine::Texture>& texture, const std::string& textureName,
                          bool rescale) {
    image->SetSprite(engine::Shared<engine::Sprite>::Make(texture));
    image->Owner().SetActive(true);
    controls->SetImage(texture, textureName);
    // An adjusted copy of the same picture ends here, so moving a slider doesn't undo the zoom.
    if (!rescale) return;
    pictureSize = {static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    CalculateUIZoom();
}

// A large one fits into the frame; a small one begins at its own size.
void PopupImage::CalculateUIZoom() {
    fittedTo = frame->Size();
    // The smaller ratio lets both sides fit. A 600 x 400 picture in a 1200 x 800 frame gives 2: it
    // starts at 600 x 400 and may grow to 1200 x 800. One of 2400 x 800 gives 0.5: both limits
    // become 1200 x 400, and the zoom buttons have nothing to do.
    const float fit = std::min(fittedTo.x / pictureSize.x, fittedTo.y / pictureSize.y);
    _uiImageMaxSize = pictureSize * fit;
    _uiImageMinSize = pictureSize * std::min(fit, 1.0f);
    _zoomView->SetActive(fit > 1 && CurrentPlatform() != BuildPlatform::Mobile);
    ResizeImage(_uiImageMinSize);
}

void PopupImage::OnZoomButtonPressed(ZoomMode zoomMode) {
    constexpr float STEP = 1.25f;
    const Vector2 wanted = zoomMode == ZoomMode::ZoomIn ? _uiImageSize * STEP : _uiImageSize / STEP;
    // Both limits and the present size have the picture's proportions, so clamping each side by
    // itself doesn't distort it. From 600 wide with a limit of 1200, the steps are 750, 937.5,
    // about 1172 and then 1200.
    ResizeImage({std::clamp(wanted.x, _uiImageMinSize.x, _uiImageMaxSize.x),
                 std::clamp(wanted.y, _uiImageMinSize.y, _uiImageMaxSize.y)});
}

void PopupImage::ResizeImage(Vector2 size) {
    _uiImageSize = size;
    Piece(image->Owner()).Size(size.x, size.y);
    closerLook->Watch(image->Element());
}

void PopupImage::OnAfterFrame() {
    // Sliders that come or go change the height below. The comparison keeps the layout untouched
    // in frames where nothing has moved.
    if (const float below = controls->HeightBelow(); frame->GetInsets().bottom != below)
        frame->SetBottom(below);
    // Before the first picture there is nothing to fit. A new fit also puts the picture back to
    // its smallest size.
    if (image->GetSprite() && frame->Size() != fittedTo) CalculateUIZoom();
}

}  // namespace app
