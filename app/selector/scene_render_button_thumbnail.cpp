/*
 * Loads the finished renders, keeps them and hands the base grid an entry for each, with the time
 * it ended; Fill then gives a tile the render at its index.
 */
#include "app/selector/scene_render_button_thumbnail.h"

#include "app/render/finished_renders.h"
#include "app/selector/render_scene_button.h"

namespace app {

SceneRenderButtonThumbnail& SceneRenderButtonThumbnail::Build(engine::SceneObject& place) {
    return MakeList<RenderSceneButton>(place).Add<SceneRenderButtonThumbnail>();
}

engine::Promise<> SceneRenderButtonThumbnail::Load(ProjectList list) {
    const engine::Ref<SceneRenderButtonThumbnail> self = *this;
    return LoadRenders(list).Then([self](const RenderRecords& loaded) {
        // Dropped if the grid has gone in the meantime.
        if (self) self->InitializeData(loaded);
    });
}

void SceneRenderButtonThumbnail::InitializeData(const RenderRecords& newRenders) {
    renders = newRenders;
    std::vector<Entry> entries;
    // As the third value each entry carries its position in renders, counted from 0.
    for (const RenderRecord& one : renders)
        entries.push_back({one->Title(), one->endTime, entries.size(), one->_id});
    Show(std::move(entries));
}

void SceneRenderButtonThumbnail::Fill(ThumbnailTile& tile, size_t index) {
    // The cast holds because Build makes the list out of RenderSceneButton tiles.
    static_cast<RenderSceneButton&>(tile).SetSceneButtonJson(renders[index]);
}

}  // namespace app
