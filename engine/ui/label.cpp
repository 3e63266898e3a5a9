/*
 * Turns plain text and markup into one string in which single control characters stand for tags,
 * then measures that string and writes it out for the display. SetText() and SetMarkup() both end
 * in SetMarked(), which reports a change when the string differs from the one before. Stray
 * switches are dropped on the way in, so the switches left in the string are those that PutTag()
 * wrote. The preferred sizes, Text() and Tell() all read from this string.
 */
#include "engine/ui/label.h"

#include <algorithm>
#include <array>

#include "engine/ui/control.h"
#include "engine/ui/font_weights.h"

namespace engine {
namespace {

// Stands for "<" in literal text within markup.
constexpr char LITERAL_SIGN = '\x11';

// Letters, tabs and line ends, but none of the switches that marked text is written with.
bool IsShown(char letter) {
    // Where char is signed, the bytes of letters beyond ASCII are negative; without the cast they
    // would count as less than a space and vanish.
    return static_cast<unsigned char>(letter) >= ' ' || letter == '\n' || letter == '\t';
}

struct Tag {
    std::string_view text;
    char mark;
};
constexpr std::array TAGS{Tag{"<b>", mark::BOLD},        Tag{"</b>", mark::BOLD_END},
                          Tag{"<s>", mark::STRUCK},      Tag{"</s>", mark::STRUCK_END},
                          Tag{"<u>", mark::UNDERLINED},  Tag{"</u>", mark::UNDERLINED_END},
                          Tag{"</link>", mark::LINK_END}};

// Puts the switch for the tag that the rest begins with. The tag's length, or 0 when it isn't one.
size_t PutTag(std::string_view rest, std::string& marked) {
    // Tags must match letter for letter: "<B>" finds nothing here, gives 0 and stays visible as
    // text.
    for (const Tag& tag : TAGS) {
        if (!rest.starts_with(tag.text)) continue;
        marked += tag.mark;
        return tag.text.size();
    }
    constexpr std::string_view LINK = "<link=";
    // A "<link=" without a ">" ends as npos before anything is written, so the caller can go on
    // with the "<" as a plain letter.
    const size_t end = rest.starts_with(LINK) ? rest.find('>') : std::string_view::npos;
    if (end == std::string_view::npos) return 0;
    marked += mark::LINK;
    for (const char letter : rest.substr(LINK.size(), end - LINK.size())) {
        // Quotes are dropped, so <link="a"> and <link=a> both name "a". Switches are dropped too,
        // or the name could end itself early with a LINK_TEXT of its own.
        if (IsShown(letter) && letter != '"') marked += letter;
    }
    marked += mark::LINK_TEXT;
    return end + 1;
}

}  // namespace

std::string Literal(std::string_view text) {
    std::string literal;
    for (const char letter : text) {
        // A LITERAL_SIGN already in the text isn't shown, so each one in the result stands for a
        // "<". The result is meant for SetMarkup(); SetText() would drop the signs.
        if (IsShown(letter)) literal += letter == '<' ? LITERAL_SIGN : letter;
    }
    return literal;
}

Label& Label::SetText(std::string_view text) {
    if (std::all_of(text.begin(), text.end(), IsShown)) return SetMarked(std::string(text));
    // Switches are taken out, so foreign text can't turn itself bold or open a link. A "<" stays,
    // since tags are read in SetMarkup() alone.
    std::string shown(text);
    std::erase_if(shown, [](char letter) { return !IsShown(letter); });
    return SetMarked(std::move(shown));
}

Label& Label::SetMarkup(std::string_view markup) {
    std::string newText;
    for (size_t i = 0; i < markup.size();) {
        // PutTag() adds the switch itself and gives the length to skip. "a<b>c" becomes "a", BOLD,
        // "c": at index 1 it gives 3, and reading goes on at 4.
        const size_t tag = markup[i] == '<' ? PutTag(markup.substr(i), newText) : 0;
        if (tag > 0) {
            i += tag;
            continue;
        }
        // Has to come before IsShown(), which would drop the sign.
        if (markup[i] == LITERAL_SIGN) {
            newText += '<';
        } else if (IsShown(markup[i])) {
            newText += markup[i];
        }
        ++i;
    }
    return SetMarked(std::move(newText));
}

Label& Label::SetMarked(std::string newText) {
    if (marked == newText) return *this;
    marked = std::move(newText);
    ContentChanged();
    return *this;
}

std::string Label::Text() const {
    std::string text;
    bool inLinkName = false;
    for (const char letter : marked) {
        // LINK opens the name and LINK_TEXT closes it; without this the name would run into the
        // visible text.
        if (letter == mark::LINK || letter == mark::LINK_TEXT) inLinkName = letter == mark::LINK;
        if (!inLinkName && IsShown(letter)) text += letter;
    }
    return text;
}

Label& Label::SetStyle(TextStyle newStyle) {
    style = newStyle;
    ContentChanged();
    return *this;
}

// From size 14 with line height 20, size 28 gives line height 40. A former size of 0 has no
// proportion to keep, so the line height becomes 0.
Label& Label::SetFontSize(float size) {
    TextStyle other = style;
    other.size = size;
    // The lines keep their distance in proportion.
    other.lineHeight = style.size > 0 ? style.lineHeight * size / style.size : 0;
    return SetStyle(other);
}

Label& Label::SetWeight(int weight) {
    TextStyle other = style;
    other.weight = weight;
    return SetStyle(other);
}

Label& Label::SetAlignment(Align newAlign) {
    align = newAlign;
    // Neither preferred size depends on the alignment, so this isn't a change of content, unlike a
    // new overflow, which decides whether lines wrap.
    Changed();
    return *this;
}

Label& Label::SetOverflow(Overflow newOverflow) {
    overflow = newOverflow;
    ContentChanged();
    return *this;
}

Label& Label::SetAnnounced(bool isNews) {
    announced = isNews;
    Changed();
    return *this;
}

std::optional<float> Label::PreferredWidth() const {
    // The width 0 asks for text that isn't wrapped.
    return marked.empty() ? 0 : Host::Current().display.MeasureText(marked, FontWeights::Applied(style), 0).x;
}

std::optional<float> Label::PreferredHeight(float width) const {
    const bool hasTwoLines = overflow == Overflow::TwoLines;
    const bool wraps = (overflow == Overflow::Wrap || hasTwoLines) && width > 0;
    if (marked.empty()) return 0;
    const float height =
        Host::Current().display.MeasureText(marked, FontWeights::Applied(style), wraps ? width : 0).y;
    // With a line height of 20, a text measured at 60 takes 40; one of a single line keeps its 20.
    return hasTwoLines ? std::min(height, 2 * style.lineHeight) : height;
}

void Label::Tell(Telling telling) {
    // The order of what follows is that of InterfaceCommand::Text; the host reads the words by
    // position.
    CommandBuffer& changes = telling.Begin(InterfaceCommand::Text);
    changes.Put(marked);
    changes.Put(style.size);
    changes.Put(style.lineHeight);
    const bool bold = telling.control && telling.control->IsEmphasised();
    // Emphasis raises the weight to at least 700; a label of 800 stays at 800.
    changes.Put(FontWeights::Of(bold ? std::max(style.weight, 700) : style.weight));
    changes.Put(static_cast<uint32_t>(align));
    changes.Put(static_cast<uint32_t>(overflow));
    changes.Put(telling.control != nullptr);
    changes.Put(announced);
    changes.Put(style.heading);
    PutColor(changes, telling.control);
}

}  // namespace engine
