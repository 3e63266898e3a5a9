// How a part of the building is dragged in the plan. EntityTransformController drags all that are selected
// together.
#pragma once

#include <string>

#include "app/commands/job_command.h"
#include "app/scene/entity_component.h"
#include "engine/math/shapes.h"

namespace app {

class MovableEntityComponent : public EntityComponent {
public:
    virtual bool IsEntitySelected(const engine::Ray& pointer) = 0;  // the press is on it
    // The key of the hint that says why the last step may not stay; empty: it may.
    const std::string& GetValidationFeedBack() const { return validationFeedback; }

    virtual void Movement2DStart(const engine::Ray& pointer) = 0;
    virtual void Movement2DUpdate(const engine::Ray& pointer) = 0;
    virtual void Movement2DUpdateValidation(const engine::Ray& pointer) = 0;  // when all have moved
    virtual void Movement2DEnd(const engine::Ray& pointer) = 0;
    virtual void ReturnToOriginalPosition() = 0;
    virtual JobCommand GetEndMovementCommand() = 0;  // none when nothing has changed
    virtual bool IsEndMovementValid() = 0;
    virtual void EntitySelected() = 0;
    virtual void ClearSelected() = 0;

protected:
    std::string validationFeedback;
};

}  // namespace app
