// A component that the display shows: visible while it is enabled on an active object, where that object
// stands.
#pragma once

#include "engine/graphics/drawn.h"
#include "engine/object/scene_object.h"

namespace engine {

class DrawnComponent : public Component, public Drawn {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnMoved() override;

protected:
    // Bits of Change(); a class adds its own from CONTENT on.
    static constexpr uint32_t PLACE = 1, SHOWN = 2, CONTENT = 4;

    void Tell(CommandBuffer& changes, uint32_t parts) override;
    void SetShown(bool show) { Set(shown, show, SHOWN); }
    // From the space of what it draws to the world.
    virtual Matrix4 Placement() const { return Pose().World(); }

private:
    bool shown = false;
};

}  // namespace engine
