// What the home is built with: rooms to add.
#pragma once

#include "app/ui/panels/panel.h"

namespace app {

class RoomInstantiableData;
struct RoomShape;

class PanelBuild final : public Panel {
    void Populate(const Options& args) override;
    void AddTile(engine::SceneObject& grid, const RoomShape& shape);
    void ShowAddedRoom();
    void ShowMeasures();
    void Carry(const RoomShape& shape);
    engine::Routine MakeWay(std::shared_ptr<const RoomInstantiableData> room);

    bool isAdding = false;
};

}  // namespace app
