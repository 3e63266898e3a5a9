// Scrolls a view for as long as one of two buttons is held.
#pragma once

#include "engine/ui/scroll_view.h"

namespace app {

class ScrollButton_Controller : public engine::Component, public engine::PointerHandler {
public:
    bool isHold = false;

    // Also leaves whatever was being edited, so that the press doesn't act on the scene.
    bool OnPointerDown(const engine::Pointer&) override;
    bool OnPointerUp(const engine::Pointer&) override;
    void OnDisabled() override { isHold = false; }
};

class ScrollWithButtons_Controller : public engine::Component {
public:
    float scrollSpeed = 0.02f;  // share of the way, each frame
    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Ref<ScrollButton_Controller> m_nextScrollButton, m_prevScrollButton;

    void OnScrollDown() { Move(scrollSpeed); }
    void OnScrollUp() { Move(-scrollSpeed); }

    void OnFrame() override;

private:
    void Move(float way);
};

}  // namespace app
