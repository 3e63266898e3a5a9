/*
 * Builds the looks of ready-made controls from the colours of a theme, and puts such a look on a
 * control and its image. A look is put together anew at each call, so a colour changed in the
 * current theme shows in the looks asked for afterwards.
 */
#include "engine/ui/theme.h"

namespace engine {
namespace {

constexpr float RADIUS = 10;

}  // namespace

void ControlLook::ApplyTo(Control& control, Image& image) const {
    image.SetLook(box).SetColor(Color::White());
    control.SetTarget(&image).SetColors(fill).SetContentColors(content).SetOutlineColors(outline);
}

Theme& Theme::Current() {
    // Never deleted, so code that runs while the program's statics are destroyed can still use it.
    static auto& theme = *new Theme;
    return theme;
}

// Each in the order normal, under the pointer, pressed, chosen, switched off.

ControlLook Theme::Primary() const {
    return {{RADIUS},
            {primary, primaryHover, dark, primary, mediumLight},
            {{white, white, white, white, medium}},
            {}};
}

ControlLook Theme::Scene() const {
    return {
        {RADIUS}, {scene, sceneHover, ink, scene, mediumLight}, {{white, white, white, white, medium}}, {}};
}

ControlLook Theme::Secondary() const {
    return {{RADIUS, 1},
            {white, light, mediumLight, white, white},
            {{ink, ink, ink, ink, medium}},
            {{fieldLine, fieldLine, fieldLine, fieldLine, line}}};
}

ControlLook Theme::Quiet() const {
    // The same colour as under the pointer, only transparent, so between these two states nothing
    // but the opacity differs.
    const Color none = light.WithAlpha(0);
    return {
        {RADIUS}, {none, light, mediumLight, activeLight, none}, {{ink, ink, ink, active, mediumAlt}}, {}};
}

ControlLook Theme::OnDark() const {
    const Color none = white.WithAlpha(0), some = white.WithAlpha(0.12f), more = white.WithAlpha(0.24f);
    return {{RADIUS}, {none, some, more, more, none}, {{white, white, white, white, mediumAlt}}, {}};
}

ControlLook Theme::Option() const {
    return {{RADIUS, 1},
            {white, light, mediumLight, activeLight, light},
            {{ink, ink, ink, active, mediumAlt}},
            {{line, line, line, active, line}}};
}

ControlLook Theme::Tile() const {
    return {{RADIUS, 1}, StateColors::All(white), {}, {{line, line, line, active, line}}};
}

ControlLook Theme::Field() const {
    // The fourth outline, for chosen, has the colour of an error: a field gets its red frame by
    // being chosen.
    return {{RADIUS, 1},
            {white, white, white, white, light},
            {},
            {{fieldLine, fieldLine, fieldLine, error, line}}};
}

}  // namespace engine
