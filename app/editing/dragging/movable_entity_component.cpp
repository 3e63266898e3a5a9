#include "app/editing/dragging/movable_entity_component.h"

#include "app/home/plan/screen_scale.h"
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

// A shaking hand moves nothing. Whoever has zoomed in means less than that, too.
bool MovableEntityComponent::IsMeant(Vector3 pointer) const {
    constexpr float METRES = 0.1f, ON_SCREEN = 8;
    const float least = std::min(METRES, ON_SCREEN * MetresPerUnit(*engine::Camera::Main(), pressedAt));
    return PartOf(pointer - pressedAt).Length() >= least;
}

void MovableEntityComponent::Movement2DUpdate(Vector3 pointer) {
    Step step = IsMeant(pointer) ? FindPlace(*drag, pressedAt, pointer) : Step{drag->Origins(), {}};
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
    if (drag->Positions() == drag->Origins()) {
        ReturnToOriginalPosition();
        return nullptr;
    }
    return std::exchange(drag, nullptr)->Finish();
}

}  // namespace app
