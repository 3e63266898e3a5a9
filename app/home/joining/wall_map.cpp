/*
 * Files walls in a grid of square cells on the ground plane, so that a search reads just the cells
 * around a place. Place moves a wall to other cells when the box around its corners changes; the
 * caller has to keep that area between calls, as it tells where the wall is filed. A wall is in
 * every cell of its box, so Near and EndingAt drop repeats as well as inactive walls.
 */
#include "app/home/joining/wall_map.h"

#include <algorithm>

#include "app/core/utils.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"

namespace app {

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

static constexpr float CELL = 4;        // metres; most walls are in one or two
static constexpr float CORNER = 0.05f;  // metres; such corners count as one
static constexpr float FARTHEST = 250;  // cells from the middle; whatever lies beyond is in the last one

static WallMap::Area Around(Vector3 from, Vector3 to, float reach) {
    const auto cell = [](float position) {
        // Clamped before the cast, which keeps the number of cells to walk bounded. At 1100
        // metres, 275 becomes 250; searches clamp alike and still find the wall there.
        return static_cast<int>(std::clamp(std::floor(position / CELL), -FARTHEST, FARTHEST));
    };
    // From x = 3 to 9 without reach this gives cells 0 to 2. A reach of 0.1 around x = 4.05 gives
    // cells 0 and 1, as 3.95 lies in the former.
    return {cell(std::min(from.x, to.x) - reach), cell(std::max(from.x, to.x) + reach),
            cell(std::min(from.z, to.z) - reach), cell(std::max(from.z, to.z) + reach)};
}

template <class Visitor>
void WallMap::ForEachCell(const Area& area, const Visitor& visit) {
    for (int x = area.left; x <= area.right; ++x) {
        for (int z = area.front; z <= area.back; ++z) {
            // The casts to 32 bits keep the sign of a negative z out of the half that holds x. A
            // cell that isn't there yet is created empty.
            visit(cells[uint64_t{static_cast<uint32_t>(x)} << 32 | static_cast<uint32_t>(z)]);
        }
    }
}

void WallMap::Place(WallEntity& wall, Area& area) {
    const Area now = Around(wall.m_startVertex->GetPosition(), wall.m_endVertex->GetPosition(), 0);
    if (now == area) return;
    // Taken out of the old cells before going into the new ones, so a cell in both areas holds the
    // wall once. A first area is empty and has nothing to take out.
    ForEachCell(area, [&](auto& walls) { std::erase(walls, &wall); });
    ForEachCell(now, [&](auto& walls) { walls.push_back(wall); });
    area = now;
}

// Each object's place among its siblings, from the root down.
static std::vector<int> PlaceInTree(const SceneObject& object) {
    std::vector<int> place;
    for (const SceneObject* above = &object; above; above = above->Parent()) place.push_back(above->Index());
    std::reverse(place.begin(), place.end());
    return place;
}

std::vector<WallEntity*> WallMap::Near(Vector3 from, Vector3 to, float reach) {
    std::vector<std::pair<std::vector<int>, WallEntity*>> found;
    ForEachCell(Around(from, to, reach), [&](auto& walls) {
        std::erase(walls, nullptr);
        for (const auto& wall : walls) {
            const auto isWall = [&](const auto& one) { return one.second == wall.Get(); };
            if (!wall->Owner().IsActive() || std::any_of(found.begin(), found.end(), isWall)) continue;
            found.push_back({PlaceInTree(wall->Owner()), wall.Get()});
        }
    });
    // Places compare number by number: {0, 2, 5} comes before {0, 3}, and a parent before its
    // children. The result thus doesn't depend on the order of the cells.
    std::sort(found.begin(), found.end());
    std::vector<WallEntity*> near;
    for (const auto& [place, wall] : found) near.push_back(wall);
    return near;
}

std::vector<WallEntity*> WallMap::EndingAt(Vector3 corner) {
    std::vector<WallEntity*> ending;
    ForEachCell(Around(corner, corner, CORNER), [&](auto& walls) {
        for (const auto& wall : walls) {
            if (!wall || !wall->Owner().IsActive()) continue;
            const bool endsHere = Utils::IsSameVertexPosition(wall->m_startVertex->GetPosition(), corner) ||
                                  Utils::IsSameVertexPosition(wall->m_endVertex->GetPosition(), corner);
            if (endsHere && std::find(ending.begin(), ending.end(), wall.Get()) == ending.end())
                ending.push_back(wall.Get());
        }
    });
    return ending;
}

}  // namespace app
