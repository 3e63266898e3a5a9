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

    // Names it to the display, for as long as the program runs.
    uint32_t Number() const { return number; }

protected:
    virtual ~Drawn();

    // Which parts have changed is the thing's own choice of bits. Nothing is told of what the display doesn't
    // know.
    void Change(uint32_t parts);
    // The display gets to know it, with all its parts, unless it does already.
    void Introduce(CommandBuffer& changes) const;
    void Withdraw();  // the display forgets it

    virtual void Tell(CommandBuffer& changes, uint32_t parts) = 0;

private:
    friend class Graphics;
    static constexpr uint32_t ALL = 0xFFFFFFFF;
    static constexpr size_t NOT_WAITING = SIZE_MAX;

    uint32_t number;
    uint32_t changedParts = 0;
    uint64_t knownTo = 0;          // the number of the display that knows it; 0: none
    size_t waiting = NOT_WAITING;  // its place among the changed ones
};

}  // namespace engine
