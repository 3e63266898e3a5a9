// Lets the user look into the rooms: walls between the camera and the home fade away.
#pragma once

#include <vector>

#include "engine/object/component.h"

namespace app {

class WallEntity;

class WallTransparencyController final : public engine::Component {
public:
    // --- Inside a room everything is opaque, under the chosen sky and without ground and grid ---
    bool CameraInsideRoom();  // also applies it
    bool IsCameraPositionInsideVertexRoom() const;
    void SwitchSkybox(bool cameraInsideRoom);

    // --- Outside, the near walls fade ---
    // `previousModeOpaque`: the caller had made all walls opaque, so each is set anew.
    void GetClosestWallsForFullTransparency(bool previousModeOpaque, bool applyOnCeilingFrame);
    void SetSelectedWallsToOpaque(const std::vector<WallEntity*>& walls);
    void ApplyFullTransparencyForWalls(WallEntity& wall);
    void ApplyFullTransparencyForWallObjects(WallEntity& wall);
    void SetSelectedWallObjectsToOpaque(WallEntity& wall);
    void DisableTransparentWalls();

    // --- What hangs below the ceilings ---
    void ApplyFullTransparencyForAllCeilingFrame();
    void SetAllCeilingFramesToOpaque();
    void ApplyFullTransparencyForWallsCeilingCornices();
    void SetCeilingCornicesToOpaque();
};

}  // namespace app
