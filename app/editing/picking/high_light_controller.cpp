#include "app/editing/picking/high_light_controller.h"

#include <algorithm>

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/rooms/wall_type_controller.h"
#include "app/scene/objects/object_entity.h"
#include "app/scene/reference_list.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/shell/wall_entity.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/sprite_renderer.h"

namespace app {

using engine::Color;
using engine::Outline;
using engine::SceneObject;

static std::shared_ptr<ApplicationStyle> Style() {
    const auto& settings = ConfigurationInstaller::Instance();
    const auto style = settings.InstallSettings<ApplicationStyle>();
    return style ? style : settings.GetDefaultApplicationStyle();
}

static SceneObject& WholeOf(SceneObject& part) {
    auto* object = part.GetAbove<ObjectEntity>();
    return object ? object->Owner() : part;
}

static void Hide(Outline& outline) {
    outline.SetEnabled(false);
    const SceneObject& object = outline.Owner();
    if (const auto* corner = object.Get<VertexEntity>())
        corner->circleSprite->SetColor(Style()->defaultWhiteColor);
    if (auto* wall = object.Get<WallEntity>()) WallTypeController::SetWallTypeColor(*wall);
}

void HightLightController::SetHightLight(SceneObject& object, Color color) {
    SceneObject& whole = WholeOf(object);
    auto& outline = whole.GetOrAdd<Outline>();
    outline.SetWidth(DEFAULT_OUTLINE_WIDTH);
    outline.SetColor(color);
    outline.SetEnabled(true);
    AddOnce(shown, outline);
    if (const auto* corner = whole.Get<VertexEntity>()) corner->circleSprite->SetColor(color);
    if (const auto* wall = whole.Get<WallEntity>()) wall->m_lineRenderer->SetColor(color);
}

void HightLightController::ActiveHightLight(SceneObject& object, std::optional<Color> color) {
    SetHightLight(object, color ? *color : Style()->activeSceneColor);
}

void HightLightController::DeactiveHightLight(SceneObject& object) {
    auto* outline = WholeOf(object).Get<Outline>();
    if (!outline) return;
    Hide(*outline);
    std::erase_if(shown, [&](const auto& one) { return one == outline; });
}

void HightLightController::ResetAllAssetsHightlight() {
    for (const auto& outline : std::exchange(shown, {})) {
        if (outline) Hide(*outline);
    }
}

}  // namespace app
