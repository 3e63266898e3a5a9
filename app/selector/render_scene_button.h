// A finished render in the gallery.
#pragma once

#include "app/projects/project_scene_loader.h"
#include "app/render/finished_renders.h"
#include "app/selector/thumbnail_tile.h"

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
