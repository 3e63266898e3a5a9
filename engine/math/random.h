// Chance, for identifiers and variety; not for secrets.
#pragma once

#include <random>

namespace engine {

class Random {
public:
    // A whole number from 0 up to, but without, the limit.
    static int Below(int limit) { return std::uniform_int_distribution<int>(0, limit - 1)(Generator()); }
    static float Between(float low, float high) {
        return std::uniform_real_distribution<float>(low, high)(Generator());
    }

private:
    static std::mt19937& Generator() {
        static std::mt19937 generator{std::random_device()()};
        return generator;
    }
};

}  // namespace engine
