// Finds things by the part of the plan that they lie in.
#pragma once

#include <algorithm>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/math/shapes.h"

namespace app {

template <class T>
class PlanCells {
public:
    void Add(const T& thing, const engine::Bounds& area) {
        ForEachCell(area, 0, [&](uint64_t cell) { cells[cell].push_back(thing); });
    }
    void Remove(const T& thing, const engine::Bounds& area) {
        ForEachCell(area, 0, [&](uint64_t cell) { std::erase(cells[cell], thing); });
    }
    bool IsSameArea(const engine::Bounds& one, const engine::Bounds& other) const {
        return Cell(one.min.x) == Cell(other.min.x) && Cell(one.max.x) == Cell(other.max.x) &&
               Cell(one.min.z) == Cell(other.min.z) && Cell(one.max.z) == Cell(other.max.z);
    }
    // Whatever may come within `reach` metres of the area; some of it more than once.
    template <class Visitor>
    void Visit(const engine::Bounds& area, float reach, const Visitor& visit) const {
        ForEachCell(area, reach, [&](uint64_t cell) {
            const auto found = cells.find(cell);
            if (found == cells.end()) return;
            for (const T& thing : found->second) visit(thing);
        });
    }

private:
    static int Cell(float position) {
        constexpr float SIZE = 4;        // metres
        constexpr float FARTHEST = 250;  // cells from the middle; whatever lies beyond is in the last one
        return static_cast<int>(std::clamp(std::floor(position / SIZE), -FARTHEST, FARTHEST));
    }
    template <class Visitor>
    static void ForEachCell(const engine::Bounds& area, float reach, const Visitor& visit) {
        for (int x = Cell(area.min.x - reach); x <= Cell(area.max.x + reach); ++x) {
            for (int z = Cell(area.min.z - reach); z <= Cell(area.max.z + reach); ++z) {
                visit(uint64_t{static_cast<uint32_t>(x)} << 32 | static_cast<uint32_t>(z));
            }
        }
    }

    std::unordered_map<uint64_t, std::vector<T>> cells;
};

}  // namespace app
