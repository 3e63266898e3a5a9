// One merge, however many walls it touches: what several of them need is done once, at the end.
#pragma once

#include <functional>
#include <vector>

#include "app/core/service.h"

namespace app {

class Location;
class WallEntity;

class MergePass : public Service<MergePass> {
public:
    // A merge within another leaves it all to the outer one.
    void Run(const std::function<void()>& merge);

    // --- From within a merge ---
    void UpdateFaces(WallEntity& wall);  // it shows others now: where they end, and their mouldings
    void UpdateCeiling(Location& room);
    // False when this merge has been at the wall before. Walls that run into one another would go on for
    // ever.
    bool IsFirstVisit(WallEntity& wall);

private:
    struct Work {
        std::vector<engine::Ref<WallEntity>> faces, visited;
        std::vector<engine::Ref<Location>> ceilings;
    };
    static void Finish(const Work& work);

    bool isRunning = false;
    Work work;
};

}  // namespace app
