/*
 * Links a wall's type with its height, its colour in the plan and whether it has cornices. KindOf
 * is the one table for a type. In the other direction, the type of a standing wall is read back
 * from its height, so the overloads that take a wall go through GetWallType first.
 */
#include "app/home/rooms/wall_type_controller.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/plan/wall_measures_and_line_renderer.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/shell/wall_entity.h"

namespace app {

namespace {

struct WallKind {
    float height;
    StyleColor ApplicationStyle::*colorInPlan;
    bool hasCornices;
};

WallKind KindOf(WallType type) {
    if (type == WallType::Exterior)
        return {BuildMeasures::buildExteriorHeight, &ApplicationStyle::secondaryColor, false};
    return {BuildMeasures::buildHeight, &ApplicationStyle::baseColor, true};
}

}  // namespace

static bool IsAbout(float height, float typical) {
    // The bound is exclusive and works both ways: a wall 0.05 off a typical height still matches
    // it, one 0.2 off doesn't.
    return std::fabs(height - typical) < 0.1f;
}

WallType WallTypeController::GetWallType(const WallEntity& wall) {
    // The room height is tested first, so it wins if a height is close to both. A height close to
    // neither also counts as Default.
    const bool isLow = !IsAbout(wall.height, BuildMeasures::buildHeight) &&
                       IsAbout(wall.height, BuildMeasures::buildExteriorHeight);
    return isLow ? WallType::Exterior : WallType::Default;
}

float WallTypeController::GetWallTypeHeight(WallType wallType) {
    return KindOf(wallType).height;
}

bool WallTypeController::HasWallTypeCeilingMoldings(WallType wallType) {
    return KindOf(wallType).hasCornices;
}

void WallTypeController::SetWallType(WallType wallType, IResizableWall& wall) {
    wall.RebuildWallHeight(GetWallTypeHeight(wallType), wallType);
    wall.ChangeLineRendererColorByWallType(GetWallTypeLineRendererColor(wallType));
}

engine::Color WallTypeController::GetWallTypeLineRendererColor(WallType wallType) {
    auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    if (!style) style = ConfigurationInstaller::Instance().GetDefaultApplicationStyle();
    // KindOf names a field of the style, not a colour, so the colour comes from whichever style
    // was found above, the installed one or the default.
    return (*style).*KindOf(wallType).colorInPlan;
}

engine::Color WallTypeController::GetWallTypeLineRendererColor(const WallEntity& wall) {
    return GetWallTypeLineRendererColor(GetWallType(wall));
}

void WallTypeController::SetWallTypeColor(WallEntity& wall) {
    wall.GetWallMeasuresAndLineRenderer().ChangeLineRendererColor(GetWallTypeLineRendererColor(wall));
}

}  // namespace app
