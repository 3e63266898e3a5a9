// Lets the user look into the rooms: walls between the camera and the home fade away with all that is on
// them.
#pragma once

#include <unordered_map>

#include "engine/graphics/material.h"
#include "engine/object/component.h"

namespace engine {
class MeshRenderer;
}

namespace app {

class WallEntity;

class WallTransparencyController final : public engine::Component {
public:
    // --- Inside a room everything is opaque, under the chosen sky and without ground and grid ---
    bool CameraInsideRoom();  // also applies it
    bool IsCameraPositionInsideVertexRoom() const;
    void SwitchSkybox(bool cameraInsideRoom);

    // --- Outside, the near walls fade ---
    void GetClosestWallsForFullTransparency(bool applyOnCeilingFrame);  // and the ceilings' frames, if wanted
    void DisableTransparentWalls();
    // Gives a face another material. Fading belongs to the wall: a faded one stays so.
    void SetMaterial(WallEntity& wall, engine::MeshRenderer& face,
                     const engine::Shared<engine::Material>& material);

    // --- What is above the rooms ---
    void ApplyFullTransparencyForAllCeilingFrame();
    void SetAllCeilingFramesToOpaque();
    void ApplyFullTransparencyForWallsCeilingCornices() { HideCornices(true); }
    void SetCeilingCornicesToOpaque() { HideCornices(false); }

    void OnFrame() override;

private:
    enum class Pace { Slow, AtOnce };
    // A material that isn't as it is when everything is opaque.
    struct Fade {
        engine::Shared<engine::Material> material;
        float opacity;  // its own
        engine::BlendMode mode;
        bool isHidden = false;
        float time = 1;  // 1: it is over
    };

    void SetTransparent(WallEntity& wall, bool transparent);
    void Apply(WallEntity& wall, Pace pace);
    void HideCornices(bool hide);
    void HideCornicesOf(const WallEntity& wall, bool hide, Pace pace);
    void Hide(const engine::Shared<engine::Material>& material, bool hide, Pace pace);
    bool Step(Fade& fade, float time);  // true when the material is as it was

    std::unordered_map<uint32_t, Fade> fades;  // by the materials' numbers
    bool isFading = false;
    bool areCornicesHidden = false;
};

}  // namespace app
