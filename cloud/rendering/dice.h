// Chance for rays: pairs of numbers from 0 to 1 that fill the square more evenly than real chance would, the
// more rays there are (Sobol's sequence, scrambled as Owen does; see Burley, 2020).
#pragma once

#include <array>
#include <cstdint>

#include "engine/math/vector.h"

namespace cloud::rendering {

class Dice {
public:
    // The same pixel gets other numbers in each round.
    Dice(uint32_t pixel, uint32_t round) : seed(Stirred(pixel, 0x68bc21eb)), round(Reversed(round)) {}

    engine::Vector2 Pair() {
        seed = Stirred(seed, 0x51633e2d);
        const uint32_t number = Reversed(Scrambled(round, seed));
        uint32_t second = 0;  // with its bits reversed
        for (int byte = 0; byte < 4; ++byte) second ^= SECOND[byte][number >> 8 * byte & 255];
        return {Share(Reversed(Scrambled(number, seed ^ 0xa511e9b3))),
                Share(Reversed(Scrambled(second, seed ^ 0x63d83595)))};
    }
    float One() { return Pair().x; }

private:
    using Bytes = std::array<std::array<uint32_t, 256>, 4>;

    static constexpr uint32_t Reversed(uint32_t bits) {
        bits = (bits >> 1 & 0x55555555) | (bits & 0x55555555) << 1;
        bits = (bits >> 2 & 0x33333333) | (bits & 0x33333333) << 2;
        bits = (bits >> 4 & 0x0f0f0f0f) | (bits & 0x0f0f0f0f) << 4;
        return __builtin_bswap32(bits);
    }
    // Each bit depends on those below it only.
    static constexpr uint32_t Scrambled(uint32_t bits, uint32_t seed) {
        bits += seed;
        bits ^= bits * 0x6c50b47c;
        bits ^= bits * 0xb82f1e52;
        bits ^= bits * 0xc7afe638;
        return bits ^ bits * 0x8d22f6e6;
    }
    static constexpr uint32_t Stirred(uint32_t a, uint32_t b) {
        a ^= b * 0x9e3779b9 + (a << 6) + (a >> 2);
        a = (a ^ a >> 16) * 0x7feb352d;
        a = (a ^ a >> 15) * 0x846ca68b;
        return a ^ a >> 16;
    }
    static float Share(uint32_t bits) { return static_cast<float>(bits >> 8) * 0x1p-24f; }

    // What each byte of a number adds to its place in the sequence's second dimension.
    static constexpr Bytes MakeSecond() {
        std::array<uint32_t, 32> bits{1u << 31};
        for (size_t i = 1; i < bits.size(); ++i) bits[i] = bits[i - 1] ^ bits[i - 1] >> 1;
        Bytes second{};
        for (size_t byte = 0; byte < 4; ++byte) {
            for (uint32_t value = 0; value < 256; ++value) {
                for (size_t bit = 0; bit < 8; ++bit) {
                    if (value >> bit & 1) second[byte][value] ^= Reversed(bits[byte * 8 + bit]);
                }
            }
        }
        return second;
    }
    static const Bytes SECOND;

    uint32_t seed, round;
};

inline constexpr Dice::Bytes Dice::SECOND = Dice::MakeSecond();

}  // namespace cloud::rendering
