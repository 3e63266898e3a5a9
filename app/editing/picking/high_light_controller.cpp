/*
 * Colours what is selected and keeps a list of what is coloured and how. Corners have their circle
 * coloured, walls their line in the plan, and everything else gets an outline. The list allows the
 * colours to be put on again after each edit, and to be taken off one by one or all together when
 * the selection is cleared. A part of an object is always exchanged for the whole before the list
 * is searched, so that switching on and off meet the same entry.
 */
#include "app/editing/picking/high_light_controller.h"

#include <algorithm>

#include "app/commands/job_manager.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/objects/object_entity.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/ui/events/editing_events.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/outline.h"
#include "engine/graphics/sprite_renderer.h"

namespace app {

using engine::Color;
using engine::Outline;
using engine::SceneObject;

static std::shared_ptr<ApplicationStyle> Style() {
    const auto& settings = ConfigurationInstaller::Instance();
    const auto style = settings.InstallSettings<ApplicationStyle>();
    // Without an installed style, the default one is used.
    return style ? style : settings.GetDefaultApplicationStyle();
}

static SceneObject& WholeOf(SceneObject& part) {
    // A part that belongs to no object, such as a wall's face or a floor, stands for itself.
    auto* object = part.GetAbove<ObjectEntity>();
    return object ? object->Owner() : part;
}

static void Hide(SceneObject& whole) {
    // Undoes what Paint did, in the same order of cases: a corner turns white again, a wall gets
    // the colour of its type, and an outline is only switched off, so that Paint finds it again
    // next time.
    if (const auto* corner = whole.Get<VertexEntity>()) {
        corner->circleSprite->SetColor(Style()->defaultWhiteColor);
    } else if (auto* wall = whole.Get<WallEntity>()) {
        WallTypeController::SetWallTypeColor(*wall);
    } else if (auto* outline = whole.Get<Outline>()) {
        outline->SetEnabled(false);
    }
}

static void Paint(SceneObject& whole, Color color) {
    if (const auto* corner = whole.Get<VertexEntity>()) {
        corner->circleSprite->SetColor(color);
    } else if (const auto* wall = whole.Get<WallEntity>()) {
        wall->m_lineRenderer->SetColor(color);  // a line around it would hide the circles at its ends
    } else {
        // The outline may be left from an earlier highlight, so width and colour are set each
        // time.
        auto& outline = whole.GetOrAdd<Outline>();
        outline.SetWidth(HightLightController::DEFAULT_OUTLINE_WIDTH);
        outline.SetColor(color);
        // The other side of the home would show through its walls.
        if (whole.Get<FloorEntity>()) outline.SetHiddenBy(engine::Layers::Mask({"WallFace", "WallAsset"}));
        outline.SetEnabled(true);
    }
}

void HightLightController::OnCreated() {
    SceneEvents::OnSelectionCleared.Add(this, &HightLightController::ResetAllAssetsHightlight);
    JobManager::Instance()->onEdited.Add(this, &HightLightController::ShowAgain);
}

void HightLightController::SetHightLight(SceneObject& object, Color color) {
    SceneObject& whole = WholeOf(object);
    Show(whole, color);
    // Of the lines of walls back to back, any may lie on top.
    if (const auto* wall = whole.Get<WallEntity>()) {
        // Each peer gets an entry of its own, so repainting and resetting reach it as well.
        for (const auto& peer : WallMergedEntityComponent::GetMergedWalls(*wall)) Show(peer->Owner(), color);
    }
}

void HightLightController::Show(SceneObject& whole, Color color) {
    // Keeps one entry per object: a second highlight in another colour replaces the first instead
    // of being painted over by it in ShowAgain.
    std::erase_if(shown, [&](const Shown& one) { return one.object == &whole; });
    shown.push_back({whole, color});
    Paint(whole, color);
}

// Calls Paint and not Show, which would change the list while it is being walked through. Objects
// that have gone are passed over.
void HightLightController::ShowAgain() {
    for (const auto& [object, color] : shown) {
        if (object) Paint(*object, color);
    }
}

void HightLightController::ActiveHightLight(SceneObject& object, std::optional<Color> color) {
    SetHightLight(object, color ? *color : Style()->activeSceneColor);
}

void HightLightController::DeactiveHightLight(SceneObject& object) {
    SceneObject& whole = WholeOf(object);
    // Only what is in the list is restored, so switching off something that was never highlighted
    // leaves its colour alone.
    if (std::erase_if(shown, [&](const Shown& one) { return one.object == &whole; })) Hide(whole);
}

void HightLightController::ResetAllAssetsHightlight() {
    // The list is emptied first, so nothing taken off here can be painted again by a later edit.
    for (const auto& one : std::exchange(shown, {})) {
        if (one.object) Hide(*one.object);
    }
}

}  // namespace app
