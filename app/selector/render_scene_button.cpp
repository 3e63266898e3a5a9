#include "app/selector/render_scene_button.h"

#include "app/core/session.h"
#include "app/render/finished_renders.h"
#include "app/render/render_thumbnail.h"
#include "app/render/viewing/render_viewing.h"
#include "app/selector/popup_project.h"

namespace app {

void RenderSceneButton::Build(engine::SceneObject& row) {
    auto& tile = engine::build::Column(row, "Render").Add<RenderSceneButton>();
    tile.AddPicture("image", "sphere", "360°");
    tile.AddBin(tile.AddCaption({""}));
}

void RenderSceneButton::SetSceneButtonJson(const RenderRecord& render) {
    m_renderButtonJson = render;
    Describe(render->Title(), {DateOf(render->endTime)});
    mark->SetActive(render->renderImageType == RenderImageType::image360);
    // Those of the team belong to who has made them.
    deleteButton->Owner().SetActive(render->userPerformedId == std::to_string(Session::m_userId));

    GetRenderThumbnail(render, AwaitThumbnail());
}

void RenderSceneButton::Open() {
    ShowRender(m_renderButtonJson);
}

void RenderSceneButton::Delete() {
    Owner().GetAbove<PopupProject>()->DeleteRender(m_renderButtonJson);
}

}  // namespace app
