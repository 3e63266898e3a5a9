// Catches the light inside a box, usually a room: surfaces there reflect that room and are lit by its walls.
#pragma once

#include "engine/graphics/drawn_component.h"

namespace engine {

class ReflectionProbe final : public DrawnComponent {
public:
    Vector3 Size() const { return size; }  // of the box, which reaches to the middle of the walls
    void SetSize(Vector3 metres);
    // Of the box, from where the light is caught.
    Vector3 Middle() const { return middle; }
    void SetMiddle(Vector3 offset);
    // Catches the light anew. This happens by itself when the probe appears, moves or changes its size.
    void Render();

private:
    void Tell(CommandBuffer& changes, uint32_t parts) override;

    Vector3 size{10, 10, 10}, middle;
};

}  // namespace engine
