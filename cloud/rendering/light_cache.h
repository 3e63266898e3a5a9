// Remembers how much light reaches each part of a home. A path that was thrown off twice need not go on: what
// it would still find is the mean of what others have found there.
#pragma once

#include <algorithm>
#include <atomic>
#include <cmath>
#include <optional>
#include <vector>

#include "engine/math/shapes.h"

namespace cloud::rendering {

class LightCache {
public:
    explicit LightCache(const engine::Bounds& home) : lowest(home.min) {
        const engine::Vector3 size = home.max - home.min;
        side = std::max(SMALLEST, std::cbrt(size.x * size.y * size.z / MOST));
        for (int axis = 0; axis < 3; ++axis) {
            side = std::max(side, size[axis] / LONGEST);
        }
        size_t count = 6;
        for (int axis = 0; axis < 3; ++axis) {
            counts[axis] = static_cast<int>(size[axis] / side) + 1;
            count *= static_cast<size_t>(counts[axis]);
        }
        spots = std::vector<Spot>(count);
    }

    void Add(engine::Vector3 place, engine::Vector3 normal, engine::Vector3 light) {
        Spot& spot = spots[NumberOf(place, normal)];
        for (int i = 0; i < 3; ++i) spot.sum[i].fetch_add(light[i], std::memory_order_relaxed);
        spot.count.fetch_add(1, std::memory_order_relaxed);
    }
    // Nothing before enough has been found there. The offset, from -0.5 to 0.5, hides the borders.
    std::optional<engine::Vector3> Mean(engine::Vector3 place, engine::Vector3 normal,
                                        engine::Vector3 offset) const {
        const Spot& spot = spots[NumberOf(place + offset * side, normal)];
        const auto count = static_cast<float>(spot.count.load(std::memory_order_relaxed));
        if (count < ENOUGH) return std::nullopt;
        return engine::Vector3{spot.sum[0], spot.sum[1], spot.sum[2]} / count;
    }

private:
    static constexpr float SMALLEST = 0.2f;             // metres
    static constexpr float MOST = 1e6f, LONGEST = 500;  // cubes in all, and along one side
    static constexpr float ENOUGH = 64;
    struct Spot {
        std::atomic<float> sum[3] = {0, 0, 0};
        std::atomic<uint32_t> count = 0;
    };

    // Light that falls on a surface from its six sides differs.
    size_t NumberOf(engine::Vector3 place, engine::Vector3 normal) const {
        size_t number = 0;
        for (int axis = 0; axis < 3; ++axis) {
            const int cube = static_cast<int>((place[axis] - lowest[axis]) / side);
            number = number * static_cast<size_t>(counts[axis]) +
                     static_cast<size_t>(std::clamp(cube, 0, counts[axis] - 1));
        }
        int axis = std::fabs(normal.x) > std::fabs(normal.y) ? 0 : 1;
        if (std::fabs(normal.z) > std::fabs(normal[axis])) axis = 2;
        return number * 6 + static_cast<size_t>(2 * axis + (normal[axis] > 0));
    }

    engine::Vector3 lowest;
    float side;
    int counts[3];
    std::vector<Spot> spots;
};

}  // namespace cloud::rendering
