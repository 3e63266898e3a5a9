/*
 * Turns boxes, pictures and icons into commands for the display. Setters store a value and call
 * Changed(); Tell() later works out the colours from the graphic, its nearest control and the
 * theme. A graphic's own colour wins over a control's content colours, while a control's target
 * image is multiplied by the state colour.
 */
#include "engine/ui/graphic.h"

#include "engine/ui/control.h"
#include "engine/ui/interface.h"
#include "engine/ui/theme.h"

namespace engine {

// --- Colour ---

Color Graphic::GetColor() const {
    // Looked up on each call, so a graphic without a colour of its own follows the current theme.
    return color.value_or(Theme::Current().ink);
}

Graphic& Graphic::SetColor(Color newColor) {
    // Compared as 8-bit colours, since finer differences wouldn't be told. A first colour is
    // stored even if it equals the ink, because having one shuts out the content colours.
    if (color && color->ToRgba8() == newColor.ToRgba8()) return *this;
    color = newColor;
    Changed();
    return *this;
}

Graphic& Graphic::SetOpacity(float newOpacity) {
    if (opacity == newOpacity) return *this;
    opacity = newOpacity;
    Changed();
    return *this;
}

Graphic& Graphic::SetCatchesPointer(bool catches) {
    catchesPointer = catches;
    Changed();
    return *this;
}

Color Graphic::ShownColor(const Control* control) const {
    const StateColors* colors = control && !color ? control->ContentColors() : nullptr;
    return colors ? control->Present(*colors) : GetColor();
}

void Graphic::PutColor(CommandBuffer& changes, const Control* control) const {
    const Color shown = ShownColor(control);
    // Opacity scales the alpha: 0.8 at an opacity of 0.5 is told as 0.4.
    changes.Put(shown.WithAlpha(shown.a * opacity).ToRgba8());
    changes.Put(control ? control->Colors().fade : 0.0f);
}

// --- Boxes and pictures ---

Image& Image::SetLook(BoxLook newLook) {
    if (look == newLook) return *this;
    look = newLook;
    Changed();
    return *this;
}

Image& Image::SetSprite(Shared<Sprite> newSprite) {
    if (sprite == newSprite) return *this;
    sprite = std::move(newSprite);
    Changed();
    return *this;
}

Image& Image::SetKeepsAspect(bool keeps) {
    keepsAspect = keeps;
    Changed();
    return *this;
}

Image& Image::SetFill(float share) {
    // Clamped before the comparison, so 1.3 on a full image changes nothing.
    share = Clamp01(share);
    if (fill == share) return *this;
    fill = share;
    Changed();
    return *this;
}

Image& Image::SetArc(Arc newArc) {
    arc = newArc;
    Changed();
    return *this;
}

void Image::OnDisabled() {
    // Leaves 0 behind, so the same use isn't given back twice; Tell() takes the texture anew.
    Interface::ReleaseTexture(std::exchange(told.texture, 0));
    Graphic::OnDisabled();
}

Color Image::ShownColor(const Control* control) const {
    const Color color = GetColor();
    // Content colours aren't used for images: one that isn't the target keeps its plain colour.
    if (!control || control->Target() != this) return color;
    const Color state = control->Present(control->Colors());
    const float multiplier = control->Colors().multiplier;
    // The multiplier brightens or darkens but leaves alpha alone: red 0.5 with a state of 0.8 and
    // a multiplier of 1.5 gives 0.6.
    return {color.r * state.r * multiplier, color.g * state.g * multiplier, color.b * state.b * multiplier,
            color.a * state.a};
}

void Image::Tell(Telling telling) {
    const bool isTarget = telling.control && telling.control->Target() == this;
    const StateColors* outlines = isTarget ? telling.control->OutlineColors() : nullptr;
    // The selected width applies only where the control has outline colours; otherwise the look's
    // own outline stays.
    const bool chosen = outlines && telling.control->IsChosen();

    const uint32_t before = told.texture;
    // The new texture is taken before the old one is given back, so an unchanged sprite isn't
    // without a use in between.
    told.texture = sprite ? Interface::UseTexture(sprite->texture) : 0;
    Interface::ReleaseTexture(before);

    CommandBuffer& changes = telling.Begin(InterfaceCommand::Box);
    PutColor(changes, telling.control);
    // Inside a control, the box leaves the pointer to the control.
    changes.Put(CatchesPointer() && !telling.control);
    changes.Put(look.radius);
    changes.Put(chosen ? telling.control->SelectedOutline() : look.outline);
    changes.Put((outlines ? telling.control->Present(*outlines) : look.outlineColor).ToRgba8());
    changes.Put(look.outlineGap);
    changes.Put(static_cast<uint32_t>(look.shadow));
    changes.Put(fill);
    changes.Put(arc.thickness);
    changes.Put(arc.from);
    changes.Put(arc.sweep);
    changes.Put(told.texture);
    // Texture 0 ends the command here; aspect, area and border follow only with a picture.
    if (!told.texture) return;
    changes.Put(keepsAspect);
    for (const float edge : {sprite->area.x, sprite->area.y, sprite->area.width, sprite->area.height}) {
        changes.Put(edge);
    }
    for (const float edge : {sprite->border.x, sprite->border.y, sprite->border.z, sprite->border.w}) {
        changes.Put(edge);
    }
}

// --- Icons ---

Icon& Icon::SetName(std::string newName) {
    if (name == newName) return *this;
    name = std::move(newName);
    Changed();
    return *this;
}

Icon& Icon::SetSolid(bool solid) {
    isSolid = solid;
    Changed();
    return *this;
}

void Icon::Tell(Telling telling) {
    CommandBuffer& changes = telling.Begin(InterfaceCommand::Icon);
    changes.Put(name);
    // Solid by its own setting, or for as long as an emphasised control around it is chosen.
    changes.Put(isSolid || (telling.control && telling.control->IsEmphasised()));
    PutColor(changes, telling.control);
}

}  // namespace engine
