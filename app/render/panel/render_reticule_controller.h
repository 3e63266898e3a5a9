// Frames the part of the view that a picture will show, while the panel of pictures is open.
#pragma once

#include "app/core/settings/panel_container.h"
#include "app/core/settings/panel_type.h"
#include "app/core/settings/render_options.h"
#include "app/net/records/render_button_json.h"
#include "engine/ui/build.h"

namespace app {

struct RenderCameraGroupNode;

class RenderReticuleController final : public engine::Component {
public:
    // For the picture that is being chosen. A panorama has no frame: it shows everything.
    static void Show(RenderImageType imageType, const RenderResolution& size);

    // Where a picture of that size lies on the screen, in the middle of the free part.
    static engine::Rect FrameOf(const RenderResolution& size);
    // Of the main camera's description: so that it sees what lies within the frame, and nothing else.
    static void Aim(RenderCameraGroupNode& camera, const RenderResolution& size);

    void OnCreated() override;
    void OnAfterFrame() override;

private:
    void Build();
    void SetReticule(const RenderResolution& size);
    void OnPanelShown(PanelContainer container, PanelType type);
    void Refresh();
    void Place(const engine::Rect& frame);

    bool isPanelOpen = false;
    RenderResolution size;  // none: no frame
    engine::Rect shownFrame;
    engine::Ref<engine::SceneObject> reticule;
    engine::Ref<engine::RectTransform> frame, left, right, above, below;  // the others darken the rest
    engine::Ref<engine::Label> sizeLabel;
};

}  // namespace app
