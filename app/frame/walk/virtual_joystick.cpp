#include "app/frame/walk/virtual_joystick.h"

#include <algorithm>

#include "app/ui/events/camera_events.h"
#include "engine/host.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;
using engine::Vector2;

static constexpr float HANDLE = 48;

Piece VirtualJoystick::Make(engine::SceneObject& parent) {
    const Theme& theme = Theme::Current();
    Piece area = Element(parent, "Joystick").Size(AREA, AREA);
    area.Box(theme.white.WithAlpha(0.88f),
             {AREA / 2, 0, engine::Color::Clear(), 0, engine::Shadow::Floating});
    constexpr float EDGE = 10;
    const bool hasKeys = !engine::Host::Current().device.IsHandheld();
    const auto addKey = [&](const char* key, Align side, Vector2 inward) {
        if (hasKeys) Text(area, key, engine::type::Strong).Tint(theme.secondary).Pin(side, inward * EDGE);
    };
    addKey("W", Align::Top, {0, -1});
    addKey("A", Align::Left, {1, 0});
    addKey("S", Align::Bottom, {0, 1});
    addKey("D", Align::Right, {-1, 0});
    auto& joystick = area.Add<VirtualJoystick>();
    joystick.handle =
        Element(area, "Handle").Size(HANDLE, HANDLE).Pin(Align::Center).Box(theme.scene, {HANDLE / 2}).Rect();
    return area;
}

// At full speed, however far.
bool VirtualJoystick::Push(const engine::Pointer& pointer) {
    constexpr float REACH = (AREA - HANDLE) / 2;
    const auto& area = *Get<engine::RectTransform>();
    const Vector2 offset = *area.FromScreen(pointer.position) - area.Size() / 2;
    const Vector2 direction = offset.Normalized();
    handle->SetAnchoredPosition(direction * std::min(offset.Length(), REACH));
    UIEvents::Trigger_VirtualJoystickMove(direction);
    return true;
}

bool VirtualJoystick::OnPointerUp(const engine::Pointer&) {
    handle->SetAnchoredPosition({});
    UIEvents::Trigger_VirtualJoystickMove({});
    return true;
}

void VirtualJoystick::OnDisabled() {
    UIEvents::Trigger_VirtualJoystickMove({});
}

}  // namespace app
