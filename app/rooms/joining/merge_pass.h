// One merge, however many walls it touches: what several of them need is done once, at the end.
#pragma once

#include <vector>

#include "engine/object/object.h"

namespace app {

class Location;
class WallEntity;

//     MergePass pass;
//     … merge …
//     pass.Finish();
// A pass within another leaves it all to the outer one.
class MergePass {
public:
    MergePass() { ++depth; }
    ~MergePass();
    MergePass(const MergePass&) = delete;
    MergePass& operator=(const MergePass&) = delete;
    void Finish();

    // At once when there is no pass.
    static void UpdateMoldings(WallEntity& wall);
    static void UpdateCeiling(Location& room);
    // False when this pass has been at the wall before. Walls that run into one another would go on for ever.
    static bool IsFirstVisit(WallEntity& wall);

private:
    static void Settle();

    static inline int depth = 0;
    static inline std::vector<engine::Ref<WallEntity>> moldings, visited;
    static inline std::vector<engine::Ref<Location>> ceilings;
};

}  // namespace app
