// The root of an interface: over the whole screen, or standing in the scene.
#pragma once

#include "engine/graphics/camera.h"
#include "engine/ui/element_part.h"

namespace engine {

class Canvas final : public ElementPart {
public:
    // A new canvas over the screen, ready for elements. Higher orders lie over lower ones.
    static SceneObject& Make(std::string name, int order = 0);
    // One in the scene, of this size in units, at its object's pose; `unit` is the length of a unit in
    // metres.
    static SceneObject& MakeInScene(std::string name, Vector2 size, float unit);

    int Order() const { return order; }
    void SetOrder(int newOrder);
    bool IsInScene() const { return inScene; }
    // Follows the device's notch and home bar: where this element of the canvas should lie, as anchors.
    static void FitToSafeArea(RectTransform& element);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Interface;
    friend class RectTransform;

    // From the canvas's plane to the screen.
    std::optional<Matrix4> ToScreen() const;
    void Tell(CommandBuffer& changes, uint32_t element) override;

    int order = 0;
    bool inScene = false;
    float unit = 0.01f;
    Matrix4 shownPose;
};

}  // namespace engine
