// Stands around the home in place of the bars while it is shown in a way of its own: on a walk, from all
// around, in a picture.
#pragma once

#include "engine/ui/build.h"

namespace app {

class ViewOverlay : public engine::Component {
public:
    static float Margin();  // from the screen's edges
    // What this is, on the left, and the way out, on the right.
    static engine::Button& AddTop(engine::build::Piece place, const std::string& title,
                                  const std::string& leave);

protected:
    // Puts its elements together and answers the way out, which has the keyboard first. They are gone when
    // the bars come back.
    virtual engine::Button& Build(engine::build::Piece place) = 0;
    void Show(bool isVisible);
    bool IsShown() const { return container && container->IsActive(); }

private:
    engine::Ref<engine::SceneObject> container;
};

}  // namespace app
