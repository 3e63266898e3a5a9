// How high things are hung on walls, in metres above the floor.
#pragma once

namespace app {

struct ObjectJson;
struct ObjectVexa;

struct MountingHeight {
    float bottom = 0;
    bool fits = true;  // the wall is high enough

    // As people hang this kind of thing; lower where the wall ends too soon.
    static MountingHeight Of(const ObjectJson& product, float wallHeight);
    static MountingHeight Of(const ObjectVexa& box);  // half way up
};

}  // namespace app
