// Carries a thing, such as a room, from its tile into the plan.
#pragma once

#include <memory>

#include "app/editing/building/instantiable_data.h"
#include "app/editing/edition_base_state.h"
#include "app/ui/pointer/scene_pointer.h"

namespace app {

// What is carried is put down where the pointer lets go. Over the interface, with a second finger, the right
// button or Escape the user has thought better of it.
class PlaceInstanceMode final : public EditionBaseState, public engine::Object, public PointerUser {
public:
    void SetInstanceProcess(const std::shared_ptr<IInstantiableData>& instantiableData);
    void CancelPlace();

    CursorSymbol Cursor() const override { return CursorSymbol::Box(); }
    void Awake() override;
    void Start() override {}
    void Update() override;
    bool Escape() override;
    void End() override;

private:
    // What stays in hand after its release, since it may not stand there, is put down by a click.
    bool TakesPress() override { return bool(_instantiableData); }
    void CancelDrag() override { CancelPlace(); }

    std::shared_ptr<IInstantiableData> _instantiableData;
};

}  // namespace app
