// What elements show: coloured boxes, pictures and icons. Texts are in label.h.
#pragma once

#include <string>

#include "engine/graphics/sprite.h"
#include "engine/math/color.h"
#include "engine/ui/element_part.h"

namespace engine {

class Graphic : public ElementPart {
public:
    // Unless it is given one, texts and icons take that of the control around them, or else the theme's ink.
    Color GetColor() const;
    Graphic& SetColor(Color newColor);
    float Opacity() const { return opacity; }
    Graphic& SetOpacity(float newOpacity);
    // Whether it keeps the pointer from what lies behind.
    bool CatchesPointer() const { return catchesPointer; }
    Graphic& SetCatchesPointer(bool catches);

    void Repaint() { Changed(); }  // a control around it is in another state

protected:
    explicit Graphic(bool catchesPointer, std::optional<Color> color = {})
        : color(color), catchesPointer(catchesPointer) {}
    // As a control around it wants it in its present state.
    virtual Color ShownColor(const Control* control) const;
    void PutColor(CommandBuffer& changes, const Control* control) const;

private:
    bool TakesPointer() const override { return catchesPointer; }

    std::optional<Color> color;
    float opacity = 1;
    bool catchesPointer;
};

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
    Image() : Graphic(true, Color::White()) {}

    const BoxLook& Look() const { return look; }
    Image& SetLook(BoxLook newLook);
    Shared<Sprite> GetSprite() const { return sprite; }
    // None: a plain box. A sprite's borders aren't stretched.
    Image& SetSprite(Shared<Sprite> newSprite);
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

    void OnDisabled() override;

private:
    Color ShownColor(const Control* control) const override;
    void Tell(Telling telling) override;
    InterfaceCommand Aspect() const override { return InterfaceCommand::Box; }

    BoxLook look;
    Shared<Sprite> sprite;
    bool keepsAspect = false;
    float fill = 1;
    Arc arc;
    // The texture that the display keeps for it. A copy isn't shown yet.
    struct Told {
        Told() = default;
        Told(const Told&) {}
        Told& operator=(const Told&) = delete;
        uint32_t texture = 0;
    } told;
};

// One of the icon set's drawings, by its name there: "shopping-cart-simple".
class Icon final : public Graphic {
public:
    Icon() : Graphic(false) {}
    const std::string& Name() const { return name; }
    Icon& SetName(std::string newName);
    Icon& SetSolid(bool solid);  // the filled drawing of the same name

private:
    void Tell(Telling telling) override;
    InterfaceCommand Aspect() const override { return InterfaceCommand::Icon; }

    std::string name;
    bool isSolid = false;
};

}  // namespace engine
