// Text, plain or with a little markup.
#pragma once

#include <string_view>

#include "engine/host.h"
#include "engine/time/event.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {

// Text that people or servers wrote, for use within markup: it shows exactly as it stands.
std::string Literal(std::string_view text);

class Label final : public Graphic {
public:
    Label() : Graphic(false) {}

    // Shown exactly as it stands, so it may come from anywhere.
    Label& SetText(std::string_view text);
    // With <b>, <s>, <u> and <link=name> … </link>; put foreign text in with Literal().
    Label& SetMarkup(std::string_view markup);
    std::string Text() const;  // without markup
    const TextStyle& Style() const { return style; }
    Label& SetStyle(TextStyle newStyle);
    Label& SetFontSize(float size);
    Label& SetWeight(int weight);  // 300 to 800
    Align Alignment() const { return align; }
    Label& SetAlignment(Align newAlign);
    Label& SetOverflow(Overflow newOverflow);
    // Assistive technology says it as soon as it shows or changes: for errors and other news.
    Label& SetAnnounced(bool isNews);

    Event<const std::string&> onLink;  // gets the link's name

private:
    friend class Interface;
    std::optional<float> PreferredWidth() const override;
    std::optional<float> PreferredHeight(float width) const override;
    void Tell(Telling telling) override;
    InterfaceCommand Aspect() const override { return InterfaceCommand::Text; }
    Label& SetMarked(std::string newText);

    std::string marked;  // text with switches in place of tags, see interface_commands.h
    TextStyle style{14, 20, 400};
    Align align = Align::TopLeft;
    Overflow overflow = Overflow::Wrap;
    bool announced = false;
};

}  // namespace engine
