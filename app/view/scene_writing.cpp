#include "app/view/scene_writing.h"

namespace app {

engine::Routine WriteNodes(std::vector<std::shared_ptr<RenderNodeBase>> nodes, std::string around,
                           engine::Nulls nulls, std::string& json) {
    constexpr size_t LENGTH_IN_FRAME = 200'000;
    constexpr std::string_view CHILDREN = R"("children":[)";
    const size_t start = around.find(CHILDREN) + CHILDREN.size();
    json = around.substr(0, start);
    for (size_t pause = LENGTH_IN_FRAME; const auto& node : nodes) {
        if (json.size() > pause) {
            pause = json.size() + LENGTH_IN_FRAME;
            co_await engine::NextFrame();
        }
        if (node != nodes.front()) json += ',';
        json += engine::WriteJson(node, nulls);
    }
    json += around.substr(around.find(']', start));
}

}  // namespace app
