/*
 * Holds one thing in hand and passes it each frame until it is put down or given up. CancelPlace
 * only asks for the idle state; the thing itself is cancelled in End.
 */
#include "app/editing/building/place_instance_mode.h"

#include "app/editing/edition_manager.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/pointer/input_utils.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"

namespace app {

void PlaceInstanceMode::Awake() {
    UIEvents::OnCancelDropObject.Add(this, &PlaceInstanceMode::CancelPlace);
}

void PlaceInstanceMode::SetInstanceProcess(const std::shared_ptr<IInstantiableData>& instantiableData) {
    // Cancelled before the next one starts, since cancelling a room hides the outline that
    // starting one sets up.
    if (_instantiableData) _instantiableData->CancelInstantiation();
    _instantiableData = instantiableData;
    _instantiableData->StartInstantiation();
}

void PlaceInstanceMode::Update() {
    if (!_instantiableData) return;
    _instantiableData->UpdateInstantiation();
    if (InputUtils::isPressDownRight()) return CancelPlace();
    if (!InputUtils::isPressUp()) return;
    if (engine::Interface::IsPointerOver()) return CancelPlace();
    if (!_instantiableData->InstantiationCheck()) return;
    // The hand is emptied first, so an End that follows the idle state finds nothing to cancel.
    std::exchange(_instantiableData, nullptr)->EndInstantiation();
    EditionManager::Instance()->SetIdleState();
}

bool PlaceInstanceMode::Escape() {
    CancelPlace();
    return true;
}

void PlaceInstanceMode::CancelPlace() {
    if (_instantiableData) EditionManager::Instance()->SetIdleState();
}

void PlaceInstanceMode::End() {
    if (_instantiableData) std::exchange(_instantiableData, nullptr)->CancelInstantiation();
}

}  // namespace app
