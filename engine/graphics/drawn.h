// What the display keeps a copy of. Each such thing says when it has changed; the next frame tells the
// display.
#pragma once

#include <cstddef>
#include <cstdint>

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

    uint32_t Introduce(CommandBuffer& changes);
    void Wait();
    void StopWaiting();

    uint32_t number;
    uint32_t changedParts = 0;
    uint64_t knownTo = 0;          // which display knows it; 0: none
    size_t waiting = NOT_WAITING;  // its place among those with changes
};

}  // namespace engine
