// The shapes that rooms can be added in, and where they go.
#pragma once

#include <string>
#include <vector>

#include "engine/io/record.h"
#include "engine/math/shapes.h"

namespace app {

struct RoomShape {
    engine::OptionalText locationKey, label;  // the label where the key has no text
    std::vector<engine::Vector2> corners;     // of the floor, anticlockwise, in metres; square ones

    ZELMORA_RECORD(RoomShape, locationKey, label, corners)

    static const std::vector<RoomShape>& All();  // as content/ has them

    std::vector<engine::Rect> InRectangles() const;  // which make up its floor
    // Of its walls, whose middles meet half a wall outside of the floor; clockwise, around the floor's
    // middle.
    std::vector<engine::Vector3> Outline() const;
    // Builds such a room where it fits best around the home. An edit that can be undone; it appears when its
    // materials have been fetched.
    void AddToHome() const;
};

}  // namespace app
