// How the faces of walls meet at a corner, whichever rooms they belong to.
#pragma once

#include "engine/math/vector.h"

namespace app {

class VertexEntity;
class WallEntity;

// Where a wall ends at one of its corners, on the floor: its faces on the left and on the right of the way
// there, and its middle. Each face ends where that of the next wall around the corner begins, so that nothing
// of a wall lies just behind the face of another, where it would shine through.
struct WallJoint {
    WallJoint(const WallEntity& wall, const VertexEntity& corner);
    bool operator==(const WallJoint&) const = default;

    engine::Vector3 left, middle, right;
    bool isOpen = true;  // one can see the wall's end: there is no other, or it has faded for the camera
};

}  // namespace app
