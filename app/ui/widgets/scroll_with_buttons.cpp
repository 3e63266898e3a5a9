#include "app/ui/widgets/scroll_with_buttons.h"

#include "app/ui/events/editing_events.h"

namespace app {

bool ScrollButton_Controller::OnPointerDown(const engine::Pointer&) {
    isHold = true;
    SceneEvents::Trigger_IdleEditing();
    return true;
}

bool ScrollButton_Controller::OnPointerUp(const engine::Pointer&) {
    isHold = false;
    return true;
}

void ScrollWithButtons_Controller::OnFrame() {
    if (m_nextScrollButton && m_nextScrollButton->isHold) return OnScrollDown();
    if (m_prevScrollButton && m_prevScrollButton->isHold) OnScrollUp();
}

void ScrollWithButtons_Controller::Move(float way) {
    m_scrollRect->SetPosition(m_scrollRect->Position() + engine::Vector2{0, way});
}

}  // namespace app
