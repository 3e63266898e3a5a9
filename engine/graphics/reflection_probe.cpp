/*
 * Sends a probe's box as a draw command: setters mark `CONTENT`, `Render` marks it with no value
 * changed, and `Tell` then puts the whole box again, as for `PLACE`.
 */
#include "engine/graphics/reflection_probe.h"

#include "engine/graphics/draw_commands.h"

namespace engine {

void ReflectionProbe::SetSize(Vector3 metres) {
    Set(size, metres, CONTENT);
}

void ReflectionProbe::SetMiddle(Vector3 offset) {
    Set(middle, offset, CONTENT);
}

void ReflectionProbe::Render() {
    Change(CONTENT);
}

void ReflectionProbe::Tell(CommandBuffer& changes, uint32_t parts) {
    DrawnComponent::Tell(changes, parts);
    if (parts & (CONTENT | PLACE)) draw::Put(changes, draw::Probe{Number(), size, middle});
}

}  // namespace engine
