// The profiles of a room's baseboards and ceiling cornices, to choose from.
#pragma once

#include "app/rooms/moldings/wall_moldings.h"
#include "app/scene/shell/painted_surface.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

class ComponentMoldingChoice final : public PanelComponent {
public:
    ComponentMoldingChoice() : PanelComponent(ComponentType::INFO_OPTIONS) {}

    // Shows those of a wall's face; a choice is for the same face of every wall of the room.
    void Build(const PaintedSurface& face);

private:
    void Offer(engine::SceneObject& row, MoldingKind kind);
    void ShowCurrent();
    void Choose(MoldingKind kind, int index);

    engine::Ref<WallEntity> wall;
    bool isFront = true;
    std::vector<std::pair<MoldingKind, engine::Ref<engine::Dropdown>>> lists;
};

}  // namespace app
