#include "app/projects/readable_copy.h"

#include "app/net/web_api.h"
#include "engine/io/record_json.h"

namespace app {

// Of a large home there is more to write than a frame has time for.
static engine::Routine Write(SceneDataReadableJson& copy, std::string& json) {
    constexpr size_t LENGTH_IN_FRAME = 200'000;
    constexpr std::string_view CHILDREN = R"("children":[)";
    auto& children = copy.sceneTree.root->children;
    const auto nodes = std::exchange(children, std::vector<std::shared_ptr<RenderNodeBase>>(children.size()));
    const std::string around = engine::WriteJson(copy);  // with a null for every node
    const size_t start = around.find(CHILDREN) + CHILDREN.size();
    json = around.substr(0, start);
    for (size_t pause = LENGTH_IN_FRAME; const auto& node : nodes) {
        if (json.size() > pause) {
            pause = json.size() + LENGTH_IN_FRAME;
            co_await engine::NextFrame();
        }
        if (node != nodes.front()) json += ',';
        json += engine::WriteJson(node);
    }
    json += around.substr(around.find(']', start));
}

engine::Routine UploadReadableSceneJson(SceneDataReadableJson copy) {
    engine::Promise<std::string> address;
    WebApi::Instance()->GetSceneUploadURLBySceneID(
        copy.sceneLowJson._id, [address](const engine::Text& url) { address.Resolve(url); });
    const std::string url = (co_await address).Get();
    if (url.empty()) co_return;
    std::string json;
    co_await Write(copy, json);
    engine::Promise<> answered;
    WebApi::Instance()->PostJsonCall(url, json, [answered](const engine::Text&) { answered.Resolve(); });
    co_await answered;
}

}  // namespace app
