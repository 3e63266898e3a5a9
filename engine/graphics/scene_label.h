// Text standing in the scene, read by whoever looks along its object's forward direction.
#pragma once

#include <string>

#include "engine/graphics/drawn_component.h"
#include "engine/math/color.h"

namespace engine {

class SceneLabel final : public DrawnComponent {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string newText);   // lines end with "\n"
    float Size() const { return size; }  // height of a line, in metres
    void SetSize(float metres);
    Color GetColor() const { return color; }
    void SetColor(Color newColor);
    int Weight() const { return weight; }  // 300 to 800
    void SetWeight(int newWeight);
    bool IsOnTop() const { return onTop; }  // drawn over whatever is in front of it
    void SetOnTop(bool top);

private:
    void Tell(CommandBuffer& changes, uint32_t parts) override;

    std::string text;
    float size = 0.2f;
    Color color = Color::Black();
    int weight = 500;
    bool onTop = false;
};

}  // namespace engine
