// What the display keeps a copy of. Each such thing says when it has changed; the next frame tells the
// display.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <type_traits>
#include <utility>

#include "engine/command_buffer.h"

namespace engine {

class Drawn {
public:
    Drawn();
    Drawn(const Drawn&) : Drawn() {}  // a copy is somebody else
    Drawn& operator=(const Drawn&) = delete;

    // Names it to the display; never used twice.
    uint32_t Number() const { return number; }

protected:
    static constexpr uint32_t EVERYTHING = 0xFFFFFFFF;

    virtual ~Drawn();

    // With the next picture the display gets to know it.
    void Appear();
    // Which of its parts have changed, in bits of its own choice. What the display doesn't know needs no
    // change.
    void Change(uint32_t parts);
    // Takes over a value; the display hears of it if it is another one.
    template <class T>
    void Set(T& member, std::type_identity_t<T> value, uint32_t parts) {
        if (IsSame(member, value)) return;
        member = std::move(value);
        Change(parts);
    }
    void Withdraw(bool inUse);  // the display forgets it

    // Makes sure that the display knows another thing before a command names it. Gives its number, 0 for
    // nobody.
    template <class Handle>
    static uint32_t Name(CommandBuffer& changes, const Handle& other) {
        return other ? other->Introduce(changes) : 0;
    }
    virtual void Tell(CommandBuffer& changes, uint32_t parts) = 0;

private:
    friend class Graphics;
    static constexpr size_t NOT_WAITING = SIZE_MAX;

    // To the bit: vectors and colours that nearly match count as equal elsewhere, but many small steps add
    // up.
    template <class T>
    static bool IsSame(const T& a, const T& b) {
        if constexpr (std::is_trivially_copyable_v<T>) {
            return std::memcmp(&a, &b, sizeof(T)) == 0;
        } else {
            return a == b;
        }
    }
    uint32_t Introduce(CommandBuffer& changes);
    void Wait();
    void StopWaiting();

    uint32_t number;
    uint32_t changedParts = 0;
    uint64_t knownTo = 0;          // which display knows it; 0: none
    size_t waiting = NOT_WAITING;  // its place among those with changes
};

}  // namespace engine
