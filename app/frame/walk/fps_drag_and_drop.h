// On the camera bar's walk button: its figure can be dragged onto a floor, where the walk then begins.
#pragma once

#include <optional>

#include "app/ui/pointer/scene_pointer.h"
#include "engine/graphics/line_renderer.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace app {

class FPSDragAndDrop final : public engine::Component, public engine::PointerHandler, private PointerUser {
public:
    // Where the last walk ended, or where it was dropped; else at another place. Not without any floor.
    static void ActivateWalkMode();

    void OnCreated() override;
    void OnDestroyed() override;
    bool OnDragStart(const engine::Pointer&) override;
    void OnPointerEnter(const engine::Pointer&) override;  // a mouse is shown the place before it clicks
    void OnPointerExit(const engine::Pointer&) override;
    void OnDisabled() override;

private:
    bool TakesPress() override { return false; }
    void StartDrag() override;
    void Drag() override;
    void EndDrag() override;
    void CancelDrag() override;

    std::optional<engine::Vector3> PlaceBelowFigure() const;  // of the eyes
    void Mark(const engine::Ray& sight, engine::Vector3 place);

    engine::Ref<engine::Icon> figure;
    engine::Ref<engine::LineRenderer> marker;  // a ring around the place
};

}  // namespace app
