#include "app/editing/dragging/movable_entity_component.h"

#include "app/placement/lines_renderer_controller.h"

namespace app {

using engine::Vector3;

MovableEntityComponent::MovableEntityComponent() = default;
MovableEntityComponent::MovableEntityComponent(const MovableEntityComponent& original)
    : EntityComponent(original) {}
MovableEntityComponent::~MovableEntityComponent() = default;

void MovableEntityComponent::Movement2DStart(Vector3 press) {
    pressedAt = press;
    validationFeedback.clear();
    drag = StartDrag();
}

void MovableEntityComponent::Movement2DUpdate(Vector3 pointer) {
    Step step = FindPlace(*drag, pressedAt, pointer);
    LinesRendererController::Instance()->ShowLines(step.lines);
    if (step.positions == drag->Positions()) return;
    drag->MoveTo(std::move(step.positions));
    validationFeedback = Validate(*drag);
    drag->ShowWhether(validationFeedback.empty());
}

void MovableEntityComponent::ReturnToOriginalPosition() {
    std::exchange(drag, nullptr)->GoBack();
}

JobCommand MovableEntityComponent::GetEndMovementCommand() {
    float moved = 0;
    for (size_t i = 0; i < drag->Origins().size(); ++i)
        moved = std::max(moved, Vector3::Distance(drag->Origins()[i], drag->Positions()[i]));
    if (moved == 0 || moved < ShortestMovement()) {
        ReturnToOriginalPosition();
        return nullptr;
    }
    return std::exchange(drag, nullptr)->Finish();
}

}  // namespace app
