/*
 * Darkens the view around a clear frame, so that people see which part of it a picture of the
 * chosen size will take in. Show brings the size and the panel event tells whether the render
 * panel is open; Refresh joins the two into shown or hidden. Place draws the rectangle that
 * FrameOf computes and Aim crops the render camera by the same one, which is what keeps frame and
 * picture in agreement.
 */
#include "app/render/panel/render_reticule_controller.h"

#include <fmt/format.h>

#include <cmath>

#include "app/core/settings/view_settings.h"
#include "app/home/render_nodes/render_view.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/time/tween.h"

namespace app {

using namespace engine::build;
using engine::Rect;
using engine::Theme;
using engine::Vector2;

static constexpr float FADE_SECONDS = 0.4f;

static Vector2 Screen() {
    return engine::Host::Current().display.Shape().size;
}

// --- Where it lies ---

Rect RenderReticuleController::FrameOf(const RenderResolution& size) {
    // With a desktop share, a free part of 1000x800 and a picture of 1920x1080 give a height of
    // 800 * 0.5 = 400 and a width of 711. In a free part of 400x800 the width cap wins: the height
    // falls to 202.5 and the width to 360. The picture's height must not be zero.
    constexpr int SMALL = 720;
    constexpr float WIDEST = 0.9f;  // shares of the free part
    constexpr ViewSettings<float> SQUARE{.Tablet = 0.8f, .Mobile = 0.78125f, .Desktop = 0.8f};
    constexpr ViewSettings<float> WIDE{.Tablet = 0.5f, .Mobile = 0.5625f, .Desktop = 0.5f};
    const Rect free = FreeView::OnScreen();
    const auto& share = size.width <= SMALL ? SQUARE : WIDE;
    const float aspect = static_cast<float>(size.width) / static_cast<float>(size.height);
    float height = std::nearbyint(free.height * share.GetSettingByCurrentPlatform());
    height = std::min(height, free.width * WIDEST / aspect);
    const Vector2 shape{std::nearbyint(height * aspect), height}, corner = free.Center() - shape / 2;
    return {corner.x, corner.y, shape.x, shape.y};
}

void RenderReticuleController::Aim(RenderCameraGroupNode& node, const RenderResolution& size) {
    const auto& camera = *SceneCameraManager::mainCamera->Get<engine::Camera>();
    const float share = FrameOf(size).height / Screen().y;
    const float aspect = static_cast<float>(size.width) / static_cast<float>(size.height);
    // In perspective the focal length stays as it is: the smaller film alone narrows what is seen.
    node.filmHeight = camera.SensorHeight() / 1000 * share;
    node.filmWidth = node.filmHeight * aspect;
    if (!camera.IsOrthographic()) return;
    // A plan is seen from so far above that its walls stand as upright as on the screen.
    constexpr float DISTANCE = 100;
    node.transform.position.y = DISTANCE;
    // The height seen from 100 above must equal the framed part of the plan. With an orthographic
    // size of 5, a share of 0.5 and a film height of 0.012 this gives 0.24, and 0.012 * 100 / 0.24
    // = 5, half of the 10 on the screen.
    node.focalLength = node.filmHeight * DISTANCE / (2 * camera.OrthographicSize() * share);
}

// --- On the screen ---

void RenderReticuleController::OnCreated() {
    UIEvents::OnPanelShown.Add(this, &RenderReticuleController::OnPanelShown);
    UIEvents::OnShowHideSidePanel.Add(this, [this](bool isVisible) { Owner().SetActive(isVisible); });
}

// When it is first needed: by then the edition's colours have come.
void RenderReticuleController::Build() {
    const Theme& theme = Theme::Current();
    Piece place = Element(Owner(), "Picture frame").Stretch().Hidden();
    place.Add<engine::ElementGroup>().SetCatchesPointer(false);
    reticule = place;
    for (auto* side : {&left, &right, &above, &below})
        *side = Element(place, "Outside").Stretch().Box(theme.dark.WithAlpha(0.34f)).Rect();
    Piece border = Element(place, "Frame").Box(engine::Color::Clear(), {2, 2, theme.scene});
    // Anchored at the lower left corner, so that Place can use screen coordinates as they are.
    border.Rect().SetAnchors({0, 0}, {0, 0}).SetPivot({0, 0});
    frame = border;
    Piece label = Row(border, "Size").Padding({8, 2}).Box(theme.scene, {6});
    sizeLabel = Text(label.Pin(engine::Align::TopLeft, {10, -10}), "", {13, 18, 700}).Tint(theme.white);
}

void RenderReticuleController::Show(RenderImageType imageType, const RenderResolution& size) {
    if (auto* controller = engine::Scene::Find<RenderReticuleController>())
        controller->SetReticule(imageType == RenderImageType::imageView ? size : RenderResolution());
}

void RenderReticuleController::SetReticule(const RenderResolution& newSize) {
    size = newSize;
    if (!reticule) Build();
    sizeLabel->SetText(fmt::format("{}x{}", size.width, size.height));
    Refresh();
}

void RenderReticuleController::OnPanelShown(PanelContainer container, PanelType type) {
    if (container != PanelContainer::SIDE) return;
    isPanelOpen = type == PanelType::RENDER;
    Refresh();
}

void RenderReticuleController::Refresh() {
    if (!reticule) return;
    // Read before SetActive, so that the fade runs only when the frame appears and not at each new
    // size.
    const bool wasThere = reticule->IsActive(), isThere = isPanelOpen && size.width > 0;
    reticule->SetActive(isThere);
    if (isThere) Place(FrameOf(size));
    if (!isThere || wasThere) return;
    auto& group = *reticule->Get<engine::ElementGroup>();
    engine::Tween::Value<float>(reticule->Id(), 0, 1, FADE_SECONDS,
                                [&group](float now) { group.SetOpacity(now); });
}

// Follows window, panels and bars.
void RenderReticuleController::OnAfterFrame() {
    if (reticule && reticule->IsActive() && shownFrame != FrameOf(size)) Place(FrameOf(size));
}

void RenderReticuleController::Place(const Rect& place) {
    shownFrame = place;
    const Vector2 screen = Screen();
    const float rest = screen.x - place.Right();
    frame->SetAnchoredPosition({place.x, place.y}).SetSize(place.Size());
    // Insets go left, right, top, bottom, while y grows upwards. Left and right take the full
    // height, the other two only the frame's width: overlapping translucent pieces would look
    // darker. For a frame from y 200 to 600 on a screen 800 high, above covers 600 to 800.
    left->SetInsets({0, screen.x - place.x, 0, 0});
    right->SetInsets({place.Right(), 0, 0, 0});
    above->SetInsets({place.x, rest, 0, place.Top()});
    below->SetInsets({place.x, rest, screen.y - place.y, 0});
}

}  // namespace app
