// A room in the user's hand. It follows the pointer through the plan, falls into place at corners and walls,
// and is built where it is put down.
#pragma once

#include <optional>

#include "app/editing/building/instantiable_data.h"
#include "app/placement/floor_plan.h"
#include "app/placement/snap_controller.h"

namespace app {

struct RoomShape;

class RoomInstantiableData final : public IInstantiableData {
public:
    explicit RoomInstantiableData(const RoomShape& shape);

    bool IsBuilt() const { return isBuilt; }

    void StartInstantiation() override;
    void EndInstantiation() override;
    void CancelInstantiation() override;
    void UpdateInstantiation() override;
    bool InstantiationCheck() override;

private:
    void LookAtHome();

    std::vector<engine::Vector3> roomVertex, corners;  // around its middle; in the plan
    FloorPlan home;                                    // with this room
    int room = 0;                                      // its number there
    std::optional<SnapController> snapping;
    bool canPlaceRoom = false, isBuilt = false;
};

}  // namespace app
