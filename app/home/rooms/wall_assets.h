// The objects on a wall, and the openings that they cut.
#pragma once

#include <optional>
#include <vector>

#include "engine/math/vector.h"
#include "engine/object/object.h"

namespace app {

class WallEntity;
class WallObject3dEntity;
class WallObjectEntity;

// Doors and windows are in the wall: they open both of its faces, and those of the walls back to back with
// it. All other objects hang on one face.
class WallAssets {
public:
    explicit WallAssets(WallEntity& wall) : _wallEntity(wall) {}

    std::vector<engine::Ref<WallObject3dEntity>> m_InWallObjectsAttached;          // doors and windows
    std::vector<engine::Ref<WallObjectEntity>> m_WallObjectsAttached;              // what hangs on a face
    std::vector<engine::Ref<WallObjectEntity>> GetAllAttachedWallObjects() const;  // the latter first
    // Where the doors and windows are now, as outlines in the middle of the wall.
    std::vector<std::vector<engine::Vector3>> GetOpenings() const;

    // --- Attaching and detaching ---
    // Where the object stands, on the face that it looks away from. Also after it has moved on this wall.
    void AddObjectToWall(WallObjectEntity& object);
    // Of the walls back to back with this one, opens those that it lies on.
    void AddObjectToMergedWalls(WallObject3dEntity& object);
    void AddInWallObjectToWall(WallObject3dEntity& object);  // opens this wall only
    void RemoveObjectFromWall(WallObjectEntity& object, bool removeInMergedWalls);
    // For a door that is being dragged: the baseboards wait until it is put down.
    void RemoveWallObjectHole(WallObject3dEntity& object);
    void DestroyAllWallAssets();

    // --- Moving to other walls ---
    void AssignAllWallAssets(WallEntity& newWall);  // those that lie on it now, within the same room
    void HandOver(WallObjectEntity& object, WallEntity& newWall);  // wherever it lies
    // Those that no longer lie on this wall go to the one that they do lie on, whatever its room.
    void HandOverLost(const std::vector<engine::Ref<WallEntity>>& newWalls);
    // The wall that is now where this one was: it may have been divided or joined since.
    WallEntity& WallNowAt(engine::Vector3 point) const;

    // --- For a new height of the wall, before it takes that shape ---
    // Where the object is, or right below the top of such a wall. None: it is too high for that.
    static std::optional<engine::Vector3> PlaceBelow(float wallHeight, const WallObjectEntity& object);
    void ReBuildWallObjectsHeight();  // what is too high goes, the rest moves down

private:
    bool IsInWall(const WallObjectEntity& object) const;
    bool LiesOn(const WallEntity& newWall, const WallObjectEntity& object) const;
    void UpdateBaseboards(const WallObjectEntity& object);

    WallEntity& _wallEntity;
};

}  // namespace app
