/*
 * Writes nodes one by one into the JSON text around them, and waits a frame before the next node
 * once more than 200,000 bytes have come since the last pause.
 */
#include "app/view/scene_writing.h"

namespace app {

engine::Routine WriteNodes(std::vector<std::shared_ptr<RenderNodeBase>> nodes, std::string around,
                           engine::Nulls nulls, engine::Bytes& json) {
    constexpr size_t LENGTH_IN_FRAME = 200'000;
    constexpr std::string_view CHILDREN = R"("children":[)";
    const size_t start = around.find(CHILDREN) + CHILDREN.size();
    const auto add = [&](std::string_view text) { json.insert(json.end(), text.begin(), text.end()); };
    json.clear();
    add(std::string_view(around).substr(0, start));
    for (size_t pause = LENGTH_IN_FRAME; const auto& node : nodes) {
        if (json.size() > pause) {
            pause = json.size() + LENGTH_IN_FRAME;
            co_await engine::NextFrame();
        }
        if (node != nodes.front()) add(",");
        add(engine::WriteJson(node, nulls));
    }
    // Goes on from the first closing bracket after the opening one, which drops the nulls in
    // between.
    add(std::string_view(around).substr(around.find(']', start)));
}

}  // namespace app
