// Walls back to back: each shows the faces that can be seen, and they share their type, whether they are
// hidden, and the openings of their doors and windows.
#pragma once

#include "app/home/rooms/merged_entity_component.h"

namespace app {

class WallEntity;

class WallMergedEntityComponent : public MergedEntityComponent {
public:
    using Walls = std::vector<engine::Ref<WallEntity>>;

    // The walls back to back with this one.
    static Walls GetMergedWalls(const WallEntity& wall);
    // The point lies between the wall's ends, beside the wall or on it.
    static bool IsWithinLength(const WallEntity& wall, engine::Vector3 point);
    // Closes the openings that doors and windows of one room have in a wall of another, before either moves.
    static void RemoveInWallAssetsFromMerged(WallEntity& wall);

    void OnCreated() override;

protected:
    // Also the corners of the wall, the walls that meet there and those that run along this one.
    void JoinSurroundings() override;
    void LeaveSurroundings() override;  // also the corners
    void Join() override;
    void Leave() override;

private:
    const Walls& DetectWallInSamePosition();
    void ShareOpenings();
    void ShareType();
    void ShareVisibility();
    void ShareFaces();
    Walls DetectWallCollisions() const;

    engine::Ref<WallEntity> _wall;
    Walls _wallsInSamePosition;  // as the last search found them
};

}  // namespace app
