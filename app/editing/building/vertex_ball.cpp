#include "app/editing/building/vertex_ball.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/plan/dynamic_gizmo_size_adjuster.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/static_resources.h"
#include "engine/graphics/sprite_renderer.h"

namespace app {

using engine::Vector3;

// In metres.
static constexpr float GRID = 0.5f, GRID_REACH = 0.1f;
static constexpr float WALL_REACH = 0.209f;
static constexpr float ASSET_MARGIN = 0.1f;  // beside doors and windows

VertexBall::VertexBall() = default;
VertexBall::~VertexBall() = default;

// The ball looks like the corners of rooms.
void VertexBall::OnCreated() {
    const auto& corner = *StaticResources::Instance()->m_VertexEntityPrefab->Get<VertexEntity>();
    const auto copy = [this](const engine::SpriteRenderer& circle) {
        engine::Ref sprite = engine::Scene::Copy(circle.Owner(), &Owner()).Get<engine::SpriteRenderer>();
        sprite->SetEnabled(true);
        return sprite;
    };
    vertexBallBorder = copy(*corner.borderSprite);
    vertexBallFill = copy(*corner.circleSprite);
    _dynamicGizmoSizeAdjuster = std::make_unique<DynamicGizmoSizeAdjuster>(
        Owner(), corner.m_minScale, corner.m_maxScale, corner.m_scaleVelocity, Vector3{1, 0, 1});
    _dynamicGizmoSizeAdjuster->Initialise();
}

void VertexBall::SetActiveVertexBall(bool isActive) {
    Owner().SetActive(isActive);
}

void VertexBall::SetHome(FloorPlan outlines) {
    home = std::move(outlines);
    walls.emplace(home);
}

static float OntoGrid(float place) {
    const float line = engine::Round(place / GRID) * GRID;
    return std::fabs(place - line) < GRID_REACH ? line : place;
}

void VertexBall::UpdatePosition(Vector3 pointer) {
    Vector3 place{OntoGrid(pointer.x), 0, OntoGrid(pointer.z)};
    const auto foot = walls->SnapToWall(place, WALL_REACH);
    if (foot) place = foot->position;
    Pose().SetPosition(place);
    isTouching = foot && IsOverObject(place);
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
        vertexBallBorder->SetColor(isTouching ? style->errorColor : style->secondaryColor);
}

// Walls back to back have their doors and windows in common.
bool VertexBall::IsOverObject(Vector3 place) const {
    engine::Bounds here;
    here.Include(place);
    for (const int number : home.Near(here, WALL_REACH)) {
        const RoomOutline& room = home.Room(number);
        for (const WallObjectOutline& object : room.objects) {
            const Vector3 beside = room.BesideWall(object.wall, place);
            const float reach = object.halfSize.x + ASSET_MARGIN;
            if (std::fabs(beside.z) < GRID_REACH && std::fabs(beside.x - object.center.x) < reach)
                return true;
        }
    }
    return false;
}

}  // namespace app
