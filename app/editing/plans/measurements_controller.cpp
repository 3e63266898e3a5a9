/*
 * Answers two interface events, one for each kind of ruler, by making the ruler or destroying it.
 * The reference to each ruler also tells whether it is shown.
 */
#include "app/editing/plans/measurements_controller.h"

#include "app/editing/plans/distance_drag_and_drop.h"
#include "app/editing/plans/distance_drag_and_drop_plane.h"
#include "app/ui/events/camera_events.h"

namespace app {

void MeasurementsController::OnCreated() {
    UIEvents::OnShowRuler.Add(this,
                              [this](bool isActive) { Show<DistanceDragAndDrop>(rulerInstance, isActive); });
    UIEvents::OnShowRulerPlane.Add(
        this, [this](bool isActive) { Show<DistanceDragAndDropPlane>(rulerPlaneInstance, isActive); });
}

template <class Ruler>
void MeasurementsController::Show(engine::Ref<engine::SceneObject>& ruler, bool isShown) {
    // A repeated event changes nothing; a second ruler would otherwise replace the reference to
    // the first.
    if (isShown == static_cast<bool>(ruler)) return;
    if (isShown) {
        ruler = engine::build::Element(Owner(), "Ruler").Stretch();
        ruler->Add<Ruler>();
    } else {
        // An inactive ruler takes no more presses.
        ruler->SetActive(false);
        engine::Scene::Destroy(ruler.Get());
        ruler = {};
    }
}

}  // namespace app
