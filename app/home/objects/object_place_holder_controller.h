// A translucent box in the place of an object whose model isn't there yet.
#pragma once

#include "engine/graphics/mesh_renderer.h"
#include "engine/time/event.h"
#include "engine/time/routine.h"

namespace app {

class ObjectPlaceHolderController final : public engine::Component {
public:
    // Stands on the object's origin.
    static ObjectPlaceHolderController& Make(engine::SceneObject& parent);

    void SetDimensions(float length, float height, float width);  // in millimetres
    void SetVisible();
    void SetInvisible();  // dissolves over three seconds
    engine::Event<> OnFadeCompleted;

    engine::Bounds WorldBounds() const { return Get<engine::MeshRenderer>()->WorldBounds(); }

private:
    void SetFill(float fill);

    engine::RoutineHandle fade;
};

}  // namespace app
