/*
 * Translates between wall types and wall heights, and picks the line colour that goes with a type.
 * The type is not looked up but told from the height, so a wall whose height changes may change
 * its type as well. SetWallType goes the other way and sets height and colour together.
 */
#include "app/rooms/wall_type_controller.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/editing/wall_build_mode.h"
#include "app/placement/wall_measures_and_line_renderer.h"
#include "app/scene/shell/wall_entity.h"

namespace app {

static bool IsAbout(float height, float typical) {
    return std::fabs(height - typical) < 0.1f;
}

WallType WallTypeController::GetWallType(const WallEntity& wall) {
    // The normal height is tested first and wins if both are near. Any height that is near neither
    // also counts as Default.
    const bool isLow = !IsAbout(wall.height, WallBuildMode::buildHeight) &&
                       IsAbout(wall.height, WallBuildMode::buildExteriorHeight);
    return isLow ? WallType::Exterior : WallType::Default;
}

float WallTypeController::GetWallTypeHeight(WallType wallType) {
    return wallType == WallType::Exterior ? WallBuildMode::buildExteriorHeight : WallBuildMode::buildHeight;
}

void WallTypeController::SetWallType(WallType wallType, IResizableWall& wall) {
    wall.RebuildWallHeight(GetWallTypeHeight(wallType), wallType);
    wall.ChangeLineRendererColorByWallType(GetWallTypeLineRendererColor(wallType));
}

engine::Color WallTypeController::GetWallTypeLineRendererColor(WallType wallType) {
    auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    // Without installed settings the default style supplies the colours.
    if (!style) style = ConfigurationInstaller::Instance().GetDefaultApplicationStyle();
    return wallType == WallType::Exterior ? style->secondaryColor : style->baseColor;
}

engine::Color WallTypeController::GetWallTypeLineRendererColor(const WallEntity& wall) {
    return GetWallTypeLineRendererColor(GetWallType(wall));
}

// Goes by the present height, so it has to follow a change of height, not precede it.
void WallTypeController::SetWallTypeColor(WallEntity& wall) {
    wall.GetWallMeasuresAndLineRenderer().ChangeLineRendererColor(GetWallTypeLineRendererColor(wall));
}

}  // namespace app
