// Documents that hold a home's tree of nodes, as JSON.
#pragma once

#include "app/view/render_scene_tree.h"
#include "engine/host.h"
#include "engine/io/record_json.h"
#include "engine/time/routine.h"

namespace app {

// Nodes take the place of the nulls that the text around them has as the first "children".
engine::Routine WriteNodes(std::vector<std::shared_ptr<RenderNodeBase>> nodes, std::string around,
                           engine::Nulls nulls, engine::Bytes& json);

// Of a large home there is more to write than a frame has time for.
template <class Document>
engine::Routine WriteInPieces(const Document& document, const RenderSceneTree& treeInIt, engine::Nulls nulls,
                              engine::Bytes& json) {
    auto& children = treeInIt.root->children;
    auto nodes = std::exchange(children, std::vector<std::shared_ptr<RenderNodeBase>>(children.size()));
    return WriteNodes(std::move(nodes), engine::WriteJson(document, nulls), nulls, json);
}

}  // namespace app
