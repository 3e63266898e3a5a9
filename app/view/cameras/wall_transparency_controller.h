// Lets the user look into the rooms: walls between the camera and the home fade away with all that is on
// them.
#pragma once

#include <functional>

#include "app/view/surface_fader.h"
#include "engine/object/component.h"

namespace app {

class ObjectEntity;
class WallEntity;

class WallTransparencyController final : public engine::Component {
public:
    // --- Inside a room everything is opaque, under the chosen sky and without ground and grid ---
    bool CameraInsideRoom();  // also applies it
    bool IsCameraPositionInsideVertexRoom() const;
    void SwitchSkybox(bool cameraInsideRoom);

    // --- Outside, the near walls fade ---
    void GetClosestWallsForFullTransparency(bool applyOnCeilingFrame);  // and the ceilings' frames, if wanted
    static bool FadesFrom(const WallEntity& wall, engine::Vector3 eye);  // whether it is one of them
    void DisableTransparentWalls();
    // Whoever carries furniture into the home needs all of its floors.
    void ShowFloors(bool areNeeded);
    bool ShowsFloors() const { return showsFloors; }
    // Steep views look over the walls: only those fade that still hide what is selected.
    void ShowWallsAroundSelection();
    static bool Hides(const WallEntity& wall, engine::Vector3 place, engine::Vector3 eye);
    // Fading belongs to the wall: whatever has come to it or looks different fades with it, or no longer.
    void FadeAgain(WallEntity& wall);

    // --- What is above the rooms ---
    void ApplyFullTransparencyForAllCeilingFrame();
    void SetAllCeilingFramesToOpaque();
    void ApplyFullTransparencyForWallsCeilingCornices() { HideCornices(true); }
    void SetCeilingCornicesToOpaque() { HideCornices(false); }
    bool AreCornicesHidden() const { return areCornicesHidden; }

    void OnCreated() override;
    void OnFrame() override;

private:
    using Pace = SurfaceFader::Pace;
    void SetTransparent(const std::function<bool(const WallEntity&)>& isTransparent);
    void Apply(const WallEntity& wall, bool hide, Pace pace);
    void HideCornices(bool hide);

    SurfaceFader fader;
    engine::Ref<const ObjectEntity> selected;
    bool showsFloors = false;
    bool areCornicesHidden = false, areAllOpaque = true;  // but for the cornices
};

}  // namespace app
