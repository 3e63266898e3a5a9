#include "app/view/light/window_lights.h"

#include <algorithm>
#include <cmath>

#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Light;
using engine::Vector3;

static constexpr float BESIDE = 0.3f;  // the middle of the wall: where each side is looked at, in metres

bool WindowLights::HasGlass(const WallObject3dEntity& object) {
    const auto& surface = object.m_meshRenderer;
    if (!surface) return false;
    const auto& materials = surface->SharedMaterials();
    return std::any_of(materials.begin(), materials.end(), [](const auto& material) {
        return material && material->GetBlendMode() == engine::BlendMode::Transparent;
    });
}

static bool IsInsideRoom(Vector3 place) {
    const FloorEntity* floor = FloorEntity::Below(place);
    return floor && floor->GetLocationBehaviour()->GetLocation().GetLocationType() == LocationType::Interior;
}

void WindowLights::Shine() {
    for (WallEntity& wall : WorldManager::Instance()->hierarchyIterator->GetWalls()) {
        for (const auto& object : wall.GetWallAssets().m_InWallObjectsAttached) {
            const bool isOwn = object && object->m_attachedWall == &wall;
            if (!isOwn || !HasGlass(*object) || object->Owner().GetBelow<Light>()) continue;
            const engine::Bounds bounds = object->GetRendererBounds();
            const Vector3 middle = bounds.Center(), inward = wall.GetWallNormal();
            const bool isInside = IsInsideRoom(middle + inward * BESIDE);
            if (isInside == IsInsideRoom(middle - inward * BESIDE)) continue;

            engine::SceneObject& place = engine::Scene::Create("Daylight", &object->Owner());
            place.pose.SetPosition(middle);
            place.pose.SetRotation(engine::Quaternion::LookRotation(isInside ? inward : -inward));
            auto& light = place.Add<Light>(engine::LightKind::Window);
            const Vector3 size = bounds.Size(), way = wall.GetWallDirection();
            light.SetSize({size.x * std::fabs(way.x) + size.z * std::fabs(way.z), size.y});
            lights.push_back(light);
        }
    }
}

void WindowLights::Fade() {
    for (const auto& light : lights) {
        if (light) engine::Scene::Destroy(&light->Owner());
    }
    lights.clear();
}

}  // namespace app
