// The root of an interface: over the whole screen, or standing in the scene.
#pragma once

#include "engine/graphics/camera.h"
#include "engine/ui/element_part.h"

namespace engine {

class Canvas final : public ElementPart {
public:
    // A new canvas over the screen, ready for elements. Higher orders lie over lower ones.
    static SceneObject& Make(std::string name, int order = 0);
    // One in the scene, at its object's pose. Its size is in units of so many metres.
    static SceneObject& MakeInScene(std::string name, Vector2 size, float unit);

    int Order() const { return order; }
    void SetOrder(int newOrder);
    bool IsInScene() const { return inScene; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Interface;
    friend class RectTransform;

    Vector2 ToScreen(Vector2 point) const;
    std::optional<Vector2> FromScreen(Vector2 point) const;
    // From the plane of a canvas in the scene to the screen; none while it isn't in front of the camera.
    std::optional<Matrix4> Projection() const;
    void Tell(Telling telling) override;

    int order = 0;
    bool inScene = false;
    float unit = 0.01f;
    std::optional<Matrix4> shownProjection;
};

}  // namespace engine
