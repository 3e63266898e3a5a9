// Shows pictures and interface in the page.
#pragma once

#include "engine/host.h"

namespace web {

// Gives the engine a screen by way of the page; it holds no state of its own, so each call passes
// on all that the page needs to draw, capture or measure.
class Display final : public engine::Display {
public:
    engine::ScreenShape Shape() override;
    void KeepRoom(engine::Vector2 least) override;
    void Draw(const engine::CommandBuffer& changes) override;
    void ShowInterface(const engine::CommandBuffer& changes) override;
    engine::Picture Capture(const engine::CommandBuffer& camera, int width, int height) override;
    uint32_t BlockFormats() override;
    engine::Vector2 MeasureText(std::string_view text, const engine::TextStyle& style, float width) override;
};

}  // namespace web
