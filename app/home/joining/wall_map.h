// Finds walls by where they stand, however many the home has.
#pragma once

#include <unordered_map>
#include <vector>

#include "app/core/service.h"
#include "engine/math/vector.h"

namespace app {

class WallEntity;

class WallMap : public Service<WallMap> {
public:
    struct Area {  // of the map's cells; empty at first
        int left = 0, right = -1, front = 0, back = -1;
        bool operator==(const Area&) const = default;
    };

    // Where the wall's corners are now. Its builder remembers the area and does this whenever one moves.
    void Place(WallEntity& wall, Area& area);
    // Active ones that may come within `reach` metres of the line between the points, as the tree has them.
    std::vector<WallEntity*> Near(engine::Vector3 from, engine::Vector3 to, float reach);

    // Active ones with a corner at the point, in no particular order.
    std::vector<WallEntity*> EndingAt(engine::Vector3 corner);

private:
    template <class Visitor>
    void ForEachCell(const Area& area, const Visitor& visit);

    std::unordered_map<uint64_t, std::vector<engine::Ref<WallEntity>>> cells;
};

}  // namespace app
