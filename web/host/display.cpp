/*
 * Hands drawing, capturing and measuring to the page in calls that finish before they return.
 * Command buffers cross as the address and count of their 32-bit words. Results come back in
 * memory that is set aside here and filled by the page, so neither side has anything to free.
 */
#include "web/host/display.h"

#include <emscripten.h>

#include "engine/command_buffer.h"

EM_JS(void, PageShape, (engine::ScreenShape * shape), { Module.page.shape(shape); })
EM_JS(void, PageKeepRoom, (float width, float height), { Module.page.keepRoom(width, height); })
EM_JS(void, PageDraw, (const uint32_t* words, size_t count), { Module.page.draw(words, count); })
EM_JS(void, PageShowInterface, (const uint32_t* words, size_t count),
      { Module.page.showInterface(words, count); })
EM_JS(void, PageCapture, (const uint32_t* words, size_t count, int width, int height, uint8_t* pixels),
      { Module.page.capture(words, count, width, height, pixels); })
EM_JS(uint32_t, PageBlockFormats, (), { return Module.page.blockFormats(); })
EM_JS(void, PageMeasureText,
      (const char* text, size_t length, float size, float lineHeight, int weight, float width, float* result),
      { Module.page.measureText(text, length, size, lineHeight, weight, width, result); })

namespace web {

engine::ScreenShape Display::Shape() {
    // Eight floats make 32 bytes. A new field stops the build here until the page's side is
    // changed too.
    static_assert(sizeof(engine::ScreenShape) == 8 * sizeof(float), "the page fills it as eight numbers");
    engine::ScreenShape shape;
    PageShape(&shape);
    return shape;
}

void Display::KeepRoom(engine::Vector2 least) {
    PageKeepRoom(least.x, least.y);
}

void Display::Draw(const engine::CommandBuffer& changes) {
    PageDraw(changes.Words().data(), changes.Words().size());
}

void Display::ShowInterface(const engine::CommandBuffer& changes) {
    PageShowInterface(changes.Words().data(), changes.Words().size());
}

engine::Picture Display::Capture(const engine::CommandBuffer& camera, int width, int height) {
    // Four bytes a pixel, so 1920 by 1080 takes 8294400. The room must exist before the call,
    // since the page writes straight into it.
    engine::Picture picture{width, height, engine::Bytes(size_t(4) * width * height)};
    PageCapture(camera.Words().data(), camera.Words().size(), width, height, picture.pixels.data());
    return picture;
}

uint32_t Display::BlockFormats() {
    return PageBlockFormats();
}

engine::Vector2 Display::MeasureText(std::string_view text, const engine::TextStyle& style, float width) {
    float size[2];
    // The length goes along because a string_view need not end in a zero. The page writes two
    // floats, which become x and y.
    PageMeasureText(text.data(), text.size(), style.size, style.lineHeight, style.weight, width, size);
    return {size[0], size[1]};
}

}  // namespace web
