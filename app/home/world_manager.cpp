/*
 * Holds the root of the scene and its hierarchy, has everything destroyed for the next project,
 * and answers questions about the home and the screen. OnCreated() makes the root and notes the
 * screen's size. CreateSceneHierarchy() has to come before CleanInventory(), which works through
 * the iterator, while GetRoomCenter() copes without one.
 */
#include "app/home/world_manager.h"

#include <array>
#include <set>
#include <utility>
#include <vector>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/core/broker_event_manager.h"
#include "app/core/extensions.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/ui/events/editing_events.h"
#include "engine/host.h"

namespace app {

using engine::Vector3;

void WorldManager::OnCreated() {
    m_root = engine::Scene::Create("World");
    const engine::Rect screen = GetScreenRect();
    resolutionWidth = engine::RoundToInt(screen.width);
    resolutionHeight = engine::RoundToInt(screen.height);
}

void WorldManager::CreateSceneHierarchy() {
    hierarchyIterator = std::make_unique<SceneHierarchyIterator>(SceneHierarchyBuilder::Instance().Build());
}

void WorldManager::CleanInventory() {
    SceneEvents::Trigger_Deselect();
    // One warning for the whole, besides those that the nodes raise as they are cleaned.
    BrokerEventManager::preventDestroyEvent.Raise();
    hierarchyIterator->CleanSceneHierarchy();
}

Vector3 WorldManager::GetRoomCenter() const {
    if (!hierarchyIterator) return {};
    std::vector<Vector3> corners;
    // Neighbouring walls share a corner, and each place is to weigh once. Rounding lets 4.0001 and
    // 4 meet in the same 4000, so tiny differences do not count twice.
    std::set<std::pair<int, int>> places;  // in millimetres
    for (const WallEntity& wall : hierarchyIterator->GetWalls()) {
        if (wall.GetWallVisibility().GetIsHideWall()) continue;
        for (const auto& vertex : {wall.m_startVertex, wall.m_endVertex}) {
            if (!vertex) continue;
            const Vector3 corner = vertex->GetPosition();
            const std::pair place(engine::RoundToInt(corner.x * 1000), engine::RoundToInt(corner.z * 1000));
            if (places.insert(place).second) corners.push_back(corner);
        }
    }
    // With no visible wall there is nothing to average, and the origin stands in.
    return corners.empty() ? Vector3{} : Extensions::Centroid(corners);
}

engine::Rect WorldManager::GetScreenRect() {
    // Another height alone is no other screen: a keyboard or the browser's bar has slid in.
    const engine::Vector2 size = engine::Host::Current().display.Shape().size;
    // After 800 by 600, a screen of 800 by 300 keeps the old size, while 600 by 800 replaces it.
    if (size.x != m_screenRect.width) m_screenRect = {0, 0, size.x, size.y};
    return m_screenRect;
}

WallAssetTypes WorldManager::ParseWallAssetType(const ObjectJson& object) {
    // The first words that any of the object's categories contains decide.
    static const std::array<std::pair<const char*, WallAssetTypes>, 12> KINDS = {{
        {"armario empotrado", WallAssetTypes::armario},
        {"puerta", WallAssetTypes::puerta},
        {"ventana", WallAssetTypes::ventana},
        {"cortinas", WallAssetTypes::cortina},
        {"estores", WallAssetTypes::estor},
        {"cuadros", WallAssetTypes::otros},
        {"estanterias infantiles de pared", WallAssetTypes::otros},
        {"estanterias de pared", WallAssetTypes::otros},
        {"relojes", WallAssetTypes::otros},
        {"flotantes", WallAssetTypes::otros},
        {"mesas de escritorio de pared", WallAssetTypes::mesaPared},
        {"espejos de pared", WallAssetTypes::espejo},
    }};
    // The order of the table outranks that of the categories: an object with "ventana" and
    // "puerta" is a puerta, whose row comes first. For the same reason "armario empotrado" stands
    // above "puerta", or the doors of a fitted wardrobe would count as doors.
    for (const auto& [words, kind] : KINDS) {
        if (AnyContainsText(object.filters.subType, words)) return kind;
    }
    return WallAssetTypes::pared;
}

}  // namespace app
