/*
 * Keeps copies of the words it is given and estimates the size of texts without a font.
 * MeasureText adds up letters into words and words into lines, and breaks lines at spaces and line
 * feeds.
 */
#include "headless/display.h"

#include <algorithm>

#include "engine/command_buffer.h"

namespace headless {

void Display::Draw(const engine::CommandBuffer& changes) {
    scene.assign(changes.Words().begin(), changes.Words().end());
    if (onDraw) onDraw(changes);
}

void Display::ShowInterface(const engine::CommandBuffer& changes) {
    interface.assign(changes.Words().begin(), changes.Words().end());
}

engine::Picture Display::Capture(const engine::CommandBuffer&, int width, int height) {
    // Four bytes a pixel; size_t comes first so that the product isn't computed in int.
    return {width, height, engine::Bytes(size_t(4) * width * height, 0x80)};
}

// In shares of the text's size.
static float LetterWidth(char letter) {
    constexpr std::string_view NARROW = "iljtfrI.,:;'|!()[] ", WIDE = "mwMW%@";
    if ((letter & 0xC0) == 0x80) return 0;  // the rest of a letter already counted
    if (NARROW.find(letter) != NARROW.npos) return 0.29f;
    if (WIDE.find(letter) != WIDE.npos) return 0.86f;
    return letter >= 'A' && letter <= 'Z' ? 0.66f : 0.56f;
}

engine::Vector2 Display::MeasureText(std::string_view text, const engine::TextStyle& style, float width) {
    const float lineHeight = style.lineHeight > 0 ? style.lineHeight : style.size * 1.3f;
    float widest = 0, line = 0, word = 0;
    int lines = 1;
    const auto endLine = [&] {
        widest = std::max(widest, line);
        line = 0;
        ++lines;
    };
    for (const char letter : text) {
        if (letter == '\n') {
            line += word;
            word = 0;
            endLine();
            continue;
        }
        word += LetterWidth(letter) * style.size;
        // A word that no longer fits moves whole to the next line, but one that stands first
        // stays, even if it is wider than the width. At size 10 and width 20, "aa bb" has a first
        // line of 14.1 with its space; the second b would reach 25.3, so the result is 14.1 wide
        // and 2 lines high.
        if (width > 0 && line > 0 && line + word > width) endLine();
        if (letter != ' ') continue;
        line += word;
        word = 0;
    }
    return {std::max(widest, line + word), static_cast<float>(lines) * lineHeight};
}

}  // namespace headless
