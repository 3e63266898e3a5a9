// Waits for promises as routines, and small helpers for points, pictures and dictionaries.
#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "engine/math/quaternion.h"
#include "engine/time/promise.h"
#include "engine/time/routine.h"

namespace app {

class Extensions {
public:
    // Goes on waiting after a rejection, until its owner stops it.
    template <class T>
    static engine::Routine WaitUntilResolvedPromise(
        engine::Promise<T> currentPromise,
        std::function<void()> actionToExecuteAfterResolvedPromise = nullptr) {
        const auto isResolved = [currentPromise] {
            return currentPromise.State() == engine::PromiseState::Resolved;
        };
        if (!isResolved()) co_await engine::Until(isResolved);
        if (actionToExecuteAfterResolvedPromise) actionToExecuteAfterResolvedPromise();
    }

    // The next three resolve the caller's promise when the work has ended, well or not: a failed part must
    // not leave anybody waiting.
    static engine::Routine WaitUntilResolvedAllPromises(
        engine::Promise<> currentPromise,
        std::vector<engine::Promise<>> promisesToWaitUntilAllWillBeResolved);
    static engine::Routine WaitUntilResolvedSequentialPromises(
        engine::Promise<> currentPromise,
        std::vector<std::function<engine::Promise<>()>> promisesToWaitUntilAllIsSequentiallyResolved);
    static engine::Promise<> ProcessInParallelAllPromises(engine::Promise<> promise,
                                                          const std::vector<engine::Promise<>>& promises);

    static engine::Vector3 Centroid(std::span<const engine::Vector3> path);

    // The first entry, in the dictionary's order, with this key and an equal value.
    template <class Dictionary, class Key, class Value>
    static auto GetKeyByValue(const Dictionary& dict, const Key& key, const Value& value) {
        for (const auto& entry : dict) {
            if (entry.second == value && entry.first == key) return std::optional(entry.second);
        }
        return std::optional<typename Dictionary::value_type::second_type>();
    }
    template <class Dictionary, class Key, class Value>
    static bool ExistKeyWithValue(const Dictionary& dict, const Key& key, const Value& value) {
        return GetKeyByValue(dict, key, value).has_value();
    }
    template <class Dictionary, class Key>
    static auto GetValuesExcept(const Dictionary& dict, const std::vector<Key>& keys) {
        std::vector<typename Dictionary::value_type::second_type> values;
        for (const auto& [key, value] : dict) {
            if (std::find(keys.begin(), keys.end(), key) == keys.end()) values.push_back(value);
        }
        return values;
    }
};

class MyExtensions {
public:
    // Mirrors every row, left to right.
    template <class Pixel>
    static void FlipColorTexture(std::vector<Pixel>& flipColorTexture, int textureWidth, int textureHeight) {
        for (int row = 0; row < textureHeight; ++row) {
            const auto start = flipColorTexture.begin() + std::ptrdiff_t{row} * textureWidth;
            std::reverse(start, start + textureWidth);
        }
    }
};

class RotateAroundPivotExtensions {
public:
    static engine::Vector3 RotateAroundPivot(engine::Vector3 Point, engine::Vector3 Pivot,
                                             engine::Quaternion Angle) {
        return Pivot + Angle * (Point - Pivot);
    }
};

}  // namespace app
