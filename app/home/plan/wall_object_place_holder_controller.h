// How a door or a window shows in the plan, and where objects on walls are picked there.
#pragma once

#include "app/home/rooms/wall_asset_types.h"
#include "engine/object/scene_object.h"

namespace app {

struct ObjectJson;

bool IsSliding(const ObjectJson& door);  // takes no room to open

// Lies on the plan, at the same height whatever the height of its object.
class WallObjectPlaceHolderController final : public engine::Component {
public:
    static WallObjectPlaceHolderController& Make(engine::SceneObject& parent);

    void SetDimensions(WallAssetTypes type, float length, float width, bool isSliding);  // in millimetres
    void SetPickable(bool pickable);

    void OnEnabled() override;
    void OnMoved() override;

private:
    bool rising_ = false;  // its own move isn't to be answered with another
};

}  // namespace app
