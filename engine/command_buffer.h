// What changed, as a flat row of 32-bit words that a host reads in one go, whatever language it is written
// in.
#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

// Text is its length in bytes, then UTF-8 filled up to whole words. Large arrays are not copied: the buffer
// holds address (two words, low first) and number of elements, valid until the host returns.
class CommandBuffer {
public:
    void Put(uint32_t word) { words.push_back(word); }
    void Put(int32_t number) { words.push_back(static_cast<uint32_t>(number)); }
    void Put(bool flag) { words.push_back(flag); }
    void Put(float number) { words.push_back(__builtin_bit_cast(uint32_t, number)); }
    void Put(std::string_view text) {
        Put(static_cast<uint32_t>(text.size()));
        const size_t start = words.size();
        words.resize(start + (text.size() + 3) / 4);
        if (!text.empty()) std::memcpy(&words[start], text.data(), text.size());
    }
    void Put(const char* text) { Put(std::string_view(text)); }
    template <class T>
    void PutArray(std::span<const T> array) {
        const auto address = static_cast<uint64_t>(reinterpret_cast<uintptr_t>(array.data()));
        Put(static_cast<uint32_t>(address));
        Put(static_cast<uint32_t>(address >> 32));
        Put(static_cast<uint32_t>(array.size()));
    }

    bool IsEmpty() const { return words.empty(); }
    std::span<const uint32_t> Words() const { return words; }
    void Clear() { words.clear(); }  // keeps the memory: an idle frame allocates nothing

private:
    std::vector<uint32_t> words;
};

}  // namespace engine
