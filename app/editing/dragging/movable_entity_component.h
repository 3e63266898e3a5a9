// How a part of the building is dragged in the plan: each kind says what moves along, where that falls into
// place and when it may stay there.
#pragma once

#include <memory>
#include <string>

#include "app/editing/dragging/building_drag.h"
#include "app/home/entity_component.h"
#include "app/placement/movement_validation.h"

namespace app {

// All points are on the ground.
class MovableEntityComponent : public EntityComponent {
public:
    MovableEntityComponent();
    MovableEntityComponent(const MovableEntityComponent& original);  // of a template, which nobody drags
    ~MovableEntityComponent() override;

    virtual bool IsEntitySelected(engine::Vector3 press) const = 0;  // the press is on it

    void Movement2DStart(engine::Vector3 press);
    void Movement2DUpdate(engine::Vector3 pointer);
    // The key of the hint that says why it may not stay where it is; empty: it may.
    const std::string& GetValidationFeedBack() const { return validationFeedback; }

    // --- One of these ends the drag ---
    void ReturnToOriginalPosition();
    JobCommand GetEndMovementCommand();  // none, and all is back, when nothing has moved

protected:
    static constexpr float SELECTED_DISTANCE = 0.5f;  // from the press, in metres

    struct Step {
        std::vector<engine::Vector3> positions;  // of the corners
        std::vector<SnapLines> lines;
    };
    virtual std::unique_ptr<BuildingDrag> StartDrag() = 0;
    virtual Step FindPlace(const BuildingDrag& drag, engine::Vector3 press,
                           engine::Vector3 pointer) const = 0;
    virtual HintKey Validate(const BuildingDrag& drag) const = 0;
    virtual engine::Vector3 PartOf(engine::Vector3 way) const { return way; }  // that moves it

private:
    bool IsMeant(engine::Vector3 pointer) const;

    std::unique_ptr<BuildingDrag> drag;
    engine::Vector3 pressedAt;
    std::string validationFeedback;
};

}  // namespace app
