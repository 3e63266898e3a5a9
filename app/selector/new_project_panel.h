// What a project can begin with: nothing, a room of a size of one's own, or one of the rooms in content/.
#pragma once

namespace engine {
class SceneObject;
}

namespace app {

class PopupProject;
struct SelectorLayout;

void BuildNewProjectPanel(engine::SceneObject& panel, const SelectorLayout& layout, PopupProject& selector);

}  // namespace app
