// Whether a wall can be seen: not when the user has hidden it, and hardly when the camera looks through it.
#pragma once

namespace app {

class WallEntity;

class WallVisibility {
public:
    explicit WallVisibility(WallEntity& wall) : _wallEntity(wall) {}

    // --- By the user; stored with the wall. What hangs there is hidden with it ---
    bool GetIsHideWall() const { return isHide; }
    void SetHideWall();
    void SetShowWall();

    // --- For the moment, whatever the user wants ---
    void HideWall();
    void ShowWall();  // unless the user has hidden it
    void SetColliderEnabled(bool status);

    // --- For the camera; WallTransparencyController looks after it ---
    bool m_isWallTransparent = false;
    // Something that hangs on the wall has come or looks different: it fades with the wall, or no longer.
    void FadeWhatHangsOnIt();

private:
    void SwitchMesh(bool isVisible);
    void UpdateSurroundings();

    WallEntity& _wallEntity;
    bool isHide = false;
};

}  // namespace app
