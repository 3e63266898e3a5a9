// The gallery: the grid of finished renders.
#pragma once

#include "app/render/finished_renders.h"
#include "app/selector/button_thumbnail.h"

namespace app {

class SceneRenderButtonThumbnail final : public ButtonThumbnail {
public:
    static SceneRenderButtonThumbnail& Build(engine::SceneObject& place);

    engine::Promise<> Load(ProjectList list) override;

private:
    void InitializeData(const RenderRecords& newRenders);
    void Fill(ThumbnailTile& tile, size_t index) override;
    // One date for a render, where a project has two for its last change and its creation.
    size_t DateCount() const override { return 1; }

    // InitializeData replaces it before it calls Show, so that the new entries' positions fit it.
    RenderRecords renders;
};

}  // namespace app
