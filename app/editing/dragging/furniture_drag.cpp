#include "app/editing/dragging/furniture_drag.h"

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/commands/objects/carried_objects.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/records/molding_data.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/world_manager.h"
#include "app/placement/object_shape.h"
#include "app/placement/resting_place.h"
#include "engine/graphics/camera.h"
#include "engine/physics/collider.h"

namespace app {

using engine::Camera;
using engine::Vector2;
using engine::Vector3;

static constexpr float BASEBOARD = 0.01f;     // how much farther from its wall furniture stands then
static constexpr float FARTHEST = 100;        // from the camera: towards the horizon things would fly away
static constexpr float MODULE_MARGIN = 0.1f;  // modules this near count as touching

static const std::vector<std::string> MODULES = {"sofas modulares", "reposapies", "pufs"};

static std::string Category(const ObjectEntity& object, size_t index) {
    if (!object.m_objectJson || object.m_objectJson->filters.subType.size() <= index) return {};
    return LowerCase(object.m_objectJson->filters.subType[index]);
}

static bool IsModule(const ObjectEntity& object) {
    return std::find(MODULES.begin(), MODULES.end(), Category(object, 1)) != MODULES.end() &&
           !object.m_objectJson->snapPoints.empty();
}

static float DepthOf(const WallEntity& wall, bool isFrontFace) {
    const WallMoldings* moldings = wall.GetWallMoldings();
    const bool hasBaseboard =
        moldings &&
        moldings->GetMoldingData({MoldingKind::Baseboard, isFrontFace}).moldingId != MoldingsId::none;
    return BuildMeasures::GetWidth() / 2 + (hasBaseboard ? BASEBOARD : 0);
}

FurnitureDrag::FurnitureDrag(ObjectEntity& object, const CarriedObjects& carried, Vector2 pressedAt)
    : object(object),
      moving(carried.All()),
      height(object.Pose().Position().y),
      isDecoration(Category(object, 0) == "decoracion"),
      isModule(IsModule(object)),
      isIndoors(FloorEntity::Below(object.Pose().Position() + Vector3::Up())),
      shape(OwnBounds(object)),
      walls(WallsOfHome()),
      wallFinder(*WorldManager::Instance()->hierarchyIterator) {
    moving.push_back(object);
    const Vector3 place = Camera::Main()->WorldToScreen(object.Pose().Position());
    grip = Vector2{place.x, place.y} - pressedAt;
}

std::vector<SolidWall> FurnitureDrag::WallsOfHome() {
    std::vector<SolidWall> walls;
    for (const WallEntity& wall : WorldManager::Instance()->hierarchyIterator->GetWalls()) {
        if (!wall.IsWallCompleted() || !wall.Owner().IsActive() || wall.GetWallVisibility().GetIsHideWall())
            continue;
        walls.push_back({wall.m_startVertex->GetPosition(), wall.m_endVertex->GetPosition(),
                         DepthOf(wall, true), DepthOf(wall, false)});
    }
    return walls;
}

std::vector<Vector3> FurnitureDrag::Corners() const {
    std::vector<Vector3> corners;
    for (const float x : {shape.min.x, shape.max.x}) {
        for (const float z : {shape.min.z, shape.max.z}) corners.push_back(object->Pose().ToWorld({x, 0, z}));
    }
    return corners;
}

// One between the object and the camera hides nothing that isn't hidden already.
std::optional<WallSpot> FurnitureDrag::WallBehind(const engine::Ray& ray) const {
    const auto spot = wallFinder.InView(ray);
    if (!spot) return {};
    const Vector3 away = spot->wall->GetWallNormal(spot->isFrontFace);
    return Vector3::Dot(object->Pose().Position() - spot->position, away) > 0 ? spot : std::nullopt;
}

std::optional<Vector3> FurnitureDrag::FindPlace(const engine::Ray& ray) const {
    const auto wall = WallBehind(ray);
    const float reach = wall ? Vector3::Distance(ray.origin, wall->position) : FARTHEST;
    std::optional<Vector3> place;
    float distance = 0;
    if (isDecoration) {
        place = RestingPlace::OnFurniture(ray, moving, reach);
    } else if (engine::Plane::Through({0, height, 0}, Vector3::Up()).Raycast(ray, distance) &&
               distance <= reach) {
        place = ray.At(distance);
    }
    std::vector<Vector3> corners = Corners();
    for (Vector3& corner : corners) corner -= object->Pose().Position();
    if (!place && wall) place = wall->FootFor(corners);
    if (place && !wall && isIndoors) place = wallFinder.FootIndoors(*place, corners).value_or(*place);
    if (place && !isDecoration) place->y = height;
    return place;
}

void FurnitureDrag::MoveTo(Vector2 pointer) {
    const auto place = FindPlace(Camera::Main()->ScreenPointToRay(pointer + grip));
    if (place) object->Pose().SetPosition(*place);
    if (!place || isDecoration) return;
    object->Pose().Translate(FurnitureSnap::ToWalls(Corners(), walls));
    if (isModule) JoinModules();
}

static std::vector<Vector3> JointsOf(const ObjectEntity& module) {
    std::vector<Vector3> joints = module.m_objectJson->GetSnapPoints();
    for (Vector3& joint : joints) joint = module.Pose().ToWorld(joint);
    return joints;
}

void FurnitureDrag::JoinModules() {
    const engine::OrientedBox around{object->Pose().ToWorld(shape.Center()),
                                     shape.Size() / 2 + Vector3::One() * MODULE_MARGIN,
                                     object->Pose().Rotation()};
    std::array<engine::Collider*, 16> buffer;
    std::vector<Vector3> others;
    for (engine::Collider* collider :
         engine::Physics::OverlapBox(around, buffer, engine::Layers::Mask({"Asset"}))) {
        const auto* other = collider->Owner().GetAbove<ObjectEntity>();
        if (!other || other == object.Get() || !IsModule(*other)) continue;
        const auto joints = JointsOf(*other);
        others.insert(others.end(), joints.begin(), joints.end());
    }
    if (const auto way = FurnitureSnap::ToModule(JointsOf(*object), others)) object->Pose().Translate(*way);
}

}  // namespace app
