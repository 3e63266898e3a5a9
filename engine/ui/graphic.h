// What elements show: coloured boxes and pictures, icons, texts.
#pragma once

#include <string>
#include <string_view>

#include "engine/graphics/sprite.h"
#include "engine/host.h"
#include "engine/math/color.h"
#include "engine/ui/element_part.h"
#include "engine/ui/layout.h"

namespace engine {

class Graphic : public ElementPart {
public:
    Color GetColor() const { return color; }
    Graphic& SetColor(Color newColor);
    float Opacity() const { return color.a; }
    Graphic& SetOpacity(float opacity) { return SetColor(color.WithAlpha(opacity)); }
    // Whether it keeps the pointer from what lies behind.
    bool CatchesPointer() const { return catchesPointer; }
    Graphic& SetCatchesPointer(bool catches);

protected:
    explicit Graphic(bool catchesPointer) : catchesPointer(catchesPointer) {}
    void PutColor(CommandBuffer& changes) const;  // as tinted by a control, and how fast it gets there

    Color color;

private:
    friend class Control;
    void Tint(const Color* newTint, bool multiply, float seconds);
    bool TakesPointer() const override { return catchesPointer; }

    bool catchesPointer;
    std::optional<Color> replacement;  // of a control's present state
    Color factor;
    float fade = 0;
};

enum class Shadow : uint32_t { None, Raised, Floating, Popup };

struct BoxLook {
    float radius = 0;
    float outline = 0;  // width, drawn inward from the edge
    Color outlineColor = Color::Clear();
    float outlineGap = 0;  // above 0 the outline is a ring around the box, this far away
    Shadow shadow = Shadow::None;
    bool operator==(const BoxLook&) const = default;
};

// A box in one colour, or a picture tinted with it.
class Image final : public Graphic {
public:
    Image() : Graphic(true) {}

    const BoxLook& Look() const { return look; }
    Image& SetLook(BoxLook newLook);
    Shared<Sprite> GetSprite() const { return sprite; }
    Image& SetSprite(
        Shared<Sprite> newSprite);  // none: a plain box. A sprite with borders keeps them unstretched
    Image& SetKeepsAspect(bool keeps);
    // The share that is shown, from the left or along the arc.
    float Fill() const { return fill; }
    Image& SetFill(float share);
    // A part of a ring in place of a box: degrees clockwise from the top.
    struct Arc {
        float thickness = 0, from = 0, sweep = 360;
        bool operator==(const Arc&) const = default;
    };
    Image& SetArc(Arc newArc);

private:
    friend class Control;
    void Tell(CommandBuffer& changes, uint32_t element) override;
    void SetOutlineTint(const Color* newTint, float width);

    BoxLook look;
    Shared<Sprite> sprite;
    bool keepsAspect = false;
    float fill = 1;
    Arc arc;
    std::optional<Color> outlineTint;
    float outlineWidth = 0;
};

// One of the icon set's drawings, by its name there: "shopping-cart-simple".
class Icon final : public Graphic {
public:
    Icon() : Graphic(false) {}
    const std::string& Name() const { return name; }
    Icon& SetName(std::string newName);
    Icon& SetSolid(bool solid);  // the filled drawing of the same name

private:
    friend class Control;
    void Tell(CommandBuffer& changes, uint32_t element) override;

    std::string name;
    bool isSolid = false, controlSolid = false;
};

// Text that people or servers wrote, for use within markup: it shows exactly as it stands.
std::string Literal(std::string_view text);

class Label final : public Graphic {
public:
    enum class Overflow { Wrap, Ellipsis, Show };

    Label() : Graphic(false) { color = Color::Black(); }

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

    Event<const std::string&> onLink;  // gets the link's name

private:
    friend class Interface;
    std::optional<float> PreferredWidth() const override;
    std::optional<float> PreferredHeight(float width) const override;
    void Tell(CommandBuffer& changes, uint32_t element) override;
    Label& SetMarked(std::string newText);

    std::string marked;  // text with switches in place of tags, see interface_commands.h
    TextStyle style{14, 20, 400};
    Align align = Align::TopLeft;
    Overflow overflow = Overflow::Wrap;
};

}  // namespace engine
