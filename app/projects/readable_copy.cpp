/*
 * Gets an upload address for the scene, writes the record as JSON and posts it there; each
 * callback resolves a promise, so that the steps run in order within one routine.
 */
#include "app/projects/readable_copy.h"

#include "app/net/web_api.h"
#include "app/view/scene_writing.h"
#include "engine/io/record_description.h"

namespace app {

engine::Routine UploadReadableSceneJson(SceneDataReadableJson copy) {
    engine::Promise<std::string> address;
    WebApi::Instance()->GetSceneUploadURLBySceneID(
        copy.sceneLowJson._id, [address](const engine::OptionalText& url) { address.Resolve(url); });
    const std::string url = (co_await address).Get();
    // Without an address it ends here, before any JSON is written.
    if (url.empty()) co_return;
    engine::Bytes json;
    co_await WriteInPieces(copy, copy.sceneTree, engine::Nulls::Keep, json);
    engine::Promise<> answered;
    WebApi::Instance()->PostJsonCall(url, std::move(json),
                                     [answered](const engine::OptionalText&) { answered.Resolve(); });
    co_await answered;
}

}  // namespace app
