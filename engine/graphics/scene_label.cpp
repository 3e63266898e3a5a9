#include "engine/graphics/scene_label.h"

#include "engine/graphics/draw_commands.h"

namespace engine {

void SceneLabel::SetText(std::string newText) {
    if (text == newText) return;
    text = std::move(newText);
    Change(CONTENT);
}

void SceneLabel::SetSize(float metres) {
    size = metres;
    Change(CONTENT);
}

void SceneLabel::SetColor(Color newColor) {
    color = newColor;
    Change(CONTENT);
}

void SceneLabel::SetWeight(int newWeight) {
    weight = newWeight;
    Change(CONTENT);
}

void SceneLabel::SetOnTop(bool top) {
    onTop = top;
    Change(CONTENT);
}

void SceneLabel::Tell(CommandBuffer& changes, uint32_t parts) {
    DrawnComponent::Tell(changes, parts);
    if (!(parts & CONTENT)) return;
    draw::Put(changes, draw::Label{Number(), std::span<const char>(text), size, color,
                                   static_cast<uint32_t>(weight), onTop});
}

}  // namespace engine
