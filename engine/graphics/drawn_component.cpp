/*
 * Turns a component's being enabled, disabled and moved into marked changes, which Tell() later
 * sends as commands for its place and visibility.
 */
#include "engine/graphics/drawn_component.h"

#include "engine/graphics/draw_commands.h"
#include "engine/graphics/outline.h"

namespace engine {

void DrawnComponent::OnEnabled() {
    shown = true;
    Appear();
    Change(SHOWN | PLACE);
    Outline::SurfacesChanged();
}

void DrawnComponent::OnDisabled() {
    SetShown(false);
    Outline::SurfacesChanged();
}

void DrawnComponent::OnMoved() {
    Change(PLACE | SHOWN);
}

void DrawnComponent::Tell(CommandBuffer& changes, uint32_t parts) {
    if (parts & PLACE) draw::Put(changes, draw::Place{Number(), Placement()});
    // The layer travels with this command, so a change of layer reaches the display only with
    // SHOWN.
    if (parts & SHOWN) {
        draw::Put(changes, draw::Show{Number(), shown, static_cast<uint32_t>(Owner().Layer())});
    }
}

}  // namespace engine
