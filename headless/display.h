// A screen that nobody looks at: it keeps what it was told last.
#pragma once

#include <functional>

#include "engine/host.h"

namespace headless {

class Display final : public engine::Display {
public:
    engine::ScreenShape shape{.size = {1440, 900}, .safeArea = {0, 0, 1440, 900}, .pixelRatio = 1};
    std::vector<uint32_t> scene, interface;  // the words of the last call, even if there were none
    using Watcher = std::function<void(const engine::CommandBuffer&)>;
    Watcher onDraw;  // hears of the scene while its arrays are there

    engine::ScreenShape Shape() override { return shape; }
    void Draw(const engine::CommandBuffer& changes) override;
    void ShowInterface(const engine::CommandBuffer& changes) override;
    engine::Picture Capture(const engine::CommandBuffer& camera, int width,
                            int height) override;  // even grey
    // As wide as the product's own font to about a twentieth, the same on every machine.
    engine::Vector2 MeasureText(std::string_view text, const engine::TextStyle& style, float width) override;
};

}  // namespace headless
