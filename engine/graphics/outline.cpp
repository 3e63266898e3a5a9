/*
 * Sends each outline's look together with the numbers of the mesh renderers found from its object
 * downward. Enabled outlines stand in a shared list, through which SurfacesChanged() marks them
 * all, so that Tell() gathers the renderers afresh.
 */
#include "engine/graphics/outline.h"

#include <algorithm>

#include "engine/graphics/draw_commands.h"
#include "engine/graphics/mesh_renderer.h"

namespace engine {
namespace {

std::vector<Outline*>& Active() {
    // Never destroyed, so that outlines disabled while the program ends still find the list.
    static auto& active = *new std::vector<Outline*>;
    return active;
}

}  // namespace

void Outline::SetWidth(float newWidth) {
    Set(width, newWidth, CONTENT);
}

void Outline::SetColor(Color newColor) {
    Set(color, newColor, CONTENT);
}

void Outline::SetHiddenBy(LayerMask layers) {
    Set(hiddenBy, layers, CONTENT);
}

void Outline::OnEnabled() {
    Active().push_back(this);
    DrawnComponent::OnEnabled();
}

void Outline::OnDisabled() {
    // Must happen before the outline is gone, as the list holds plain pointers.
    std::erase(Active(), this);
    DrawnComponent::OnDisabled();
}

void Outline::SurfacesChanged() {
    for (Outline* outline : Active()) outline->Change(CONTENT);
}

void Outline::Tell(CommandBuffer& changes, uint32_t parts) {
    DrawnComponent::Tell(changes, parts);
    if (!(parts & CONTENT)) return;
    surfaces.clear();
    for (const MeshRenderer* renderer : Owner().GetAllBelow<MeshRenderer>())
        surfaces.push_back(renderer->Number());
    draw::Put(changes, draw::Outline{Number(), surfaces, width, color, hiddenBy});
}

}  // namespace engine
