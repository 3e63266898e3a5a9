#include "app/projects/selector/thumbnail_buttons_row.h"

namespace app {

engine::build::Piece ThumbnailButtonsRow::MakeTemplate(engine::SceneObject& parent) {
    engine::build::Piece row = engine::build::Grid(parent, MOST_TILES, "Projects");
    row.Hidden();
    auto& made = row.Add<ThumbnailButtonsRow>();
    for (auto& tile : made.SceneButtons) tile = SceneButton::Build(row);
    return row;
}

void ThumbnailButtonsRow::UpdateRowByIndex(int index, const SceneRecord& project) {
    const auto& tile = SceneButtons.at(static_cast<size_t>(index));
    tile->Owner().SetActive(project != nullptr);
    if (project) tile->SetSceneButtonJson(project);
}

}  // namespace app
