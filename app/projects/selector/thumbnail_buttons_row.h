// A row of the project grid. The list gives it other projects as it scrolls.
#pragma once

#include <array>

#include "app/projects/selector/scene_button.h"

namespace app {

class ThumbnailButtonsRow : public engine::Component {
public:
    static constexpr int MOST_TILES = 4;

    static engine::build::Piece MakeTemplate(engine::SceneObject& parent);

    void UpdateRowByIndex(int index, const SceneRecord& project);  // none hides the tile

private:
    std::array<engine::Ref<SceneButton>, MOST_TILES> SceneButtons;
};

}  // namespace app
