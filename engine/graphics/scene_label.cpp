/*
 * Turns a label's text and look into one draw command: the setters mark `CONTENT`, and `Tell` then
 * sends all the values together, while other parts are left to the base class.
 */
#include "engine/graphics/scene_label.h"

#include "engine/graphics/draw_commands.h"

namespace engine {

void SceneLabel::SetText(std::string newText) {
    if (text == newText) return;
    Set(text, std::move(newText), CONTENT);
}

void SceneLabel::SetSize(float metres) {
    Set(size, metres, CONTENT);
}

void SceneLabel::SetColor(Color newColor) {
    Set(color, newColor, CONTENT);
}

void SceneLabel::SetWeight(int newWeight) {
    Set(weight, newWeight, CONTENT);
}

void SceneLabel::SetOnTop(bool top) {
    Set(onTop, top, CONTENT);
}

void SceneLabel::Tell(CommandBuffer& changes, uint32_t parts) {
    DrawnComponent::Tell(changes, parts);
    if (!(parts & CONTENT)) return;
    // The span only views `text`; it holds no copy of the characters.
    draw::Put(changes, draw::Label{Number(), std::span<const char>(text), size, color,
                                   static_cast<uint32_t>(weight), onTop});
}

}  // namespace engine
