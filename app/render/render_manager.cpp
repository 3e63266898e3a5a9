#include "app/render/render_manager.h"

#include "app/core/texts/localization_helper.h"
#include "app/net/web_api.h"
#include "app/projects/thumbnail_controller.h"
#include "app/render/render_job.h"

namespace app {

using engine::Promise;

static constexpr auto Localized = &LocalizationHelper::TextOr;

// --- Records ---

Promise<std::vector<RenderButtonJson>> RenderManager::LoadRenderButtons() {
    Promise<std::vector<RenderButtonJson>> loaded;
    WebApi::Instance()->GetRenderButtons([loaded](const engine::Text& answer) {
        if (!answer.IsAbsent()) return loaded.Resolve(RenderButtonsFromJson::FromJson(answer).renderButtons);
        loaded.Reject(Localized("IMG_00",
                                "No se ha podido cargar la lista de imágenes. Vuelve a intentarlo en un "
                                "momento; si tu conexión funciona, el fallo es nuestro."));
    });
    return loaded;
}

void RenderManager::SaveRenderButton(const RenderButtonJson& render) {
    WebApi::Instance()->PostRenderButton(render, {});
}

Promise<> RenderManager::DeleteRenderButton(const RenderButtonJson& render) {
    Promise<> deleted;
    WebApi::Instance()->DeleteAssetById(
        render._id, [deleted, thumbnail = render.renderThumbnailId](bool isDone) {
            if (!isDone)
                return deleted.Reject(Localized("IMG_01",
                                                "No se ha podido borrar la imagen. Vuelve a intentarlo en un "
                                                "momento; si tu conexión funciona, el fallo es nuestro."));
            if (!thumbnail.empty()) ThumbnailController::DeleteThumbnailImageFromServer(thumbnail);
            deleted.Resolve();
        });
    return deleted;
}

// --- Pictures ---

Promise<engine::Shared<engine::Texture>> RenderManager::GetRenderImage(const RenderButtonJson& render) {
    Promise<engine::Shared<engine::Texture>> fetched;
    const auto take = [fetched](const engine::Shared<engine::Texture>& picture) {
        if (picture) return fetched.Resolve(picture);
        fetched.Reject(Localized("IMG_02",
                                 "No se ha podido cargar la imagen. Vuelve a intentarlo en un momento; si tu "
                                 "conexión funciona, el fallo es nuestro."));
    };
    WebApi::Instance()->GetRenderFileData(render.jobId, render.renderId, render.name + ".jpg",
                                          [take](const std::shared_ptr<RenderFileData>& file) {
                                              if (!file || file->fileUrl.empty()) return take(nullptr);
                                              WebApi::Instance()->GetTextureByFileUrl(file->fileUrl, take);
                                          });
    return fetched;
}

}  // namespace app
