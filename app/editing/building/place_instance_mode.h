// Carries a room from its template into the plan.
#pragma once

#include <memory>

#include "app/editing/building/instantiable_data.h"
#include "app/editing/edition_base_state.h"

namespace app {

class PlaceInstanceMode final : public EditionBaseState {
public:
    void SetInstanceProcess(const std::shared_ptr<IInstantiableData>&) {}
    void CancelPlace() {}

    void Start() override {}
    void End() override {}
};

}  // namespace app
