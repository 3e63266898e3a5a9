// A finished render in the gallery.
#pragma once

#include "app/projects/selector/project_scene_loader.h"
#include "app/projects/selector/thumbnail_tile.h"

namespace app {

class RenderSceneButton final : public ThumbnailTile {
public:
    static void Build(engine::SceneObject& row);

    void SetSceneButtonJson(const RenderRecord& render);

private:
    void Open() override;
    void Delete() override;

    RenderRecord m_renderButtonJson;
};

}  // namespace app
