// What an eye makes of light. People set the light, walk through their home and order a photograph of what
// they see: the walk (web/src/drawing/) and the photograph (cloud/rendering/) go by the same numbers and
// formulas, these. Light is that of a white surface, in thousands of candela a square metre.
//
// They differ in how light is measured: a photograph has all that it shows, the walk what reaches the middle
// of the room. And in some of the light that there is. By day the walk has its own sun and sky for each hour
// (app/view/light/daylight.cpp), while those of photographs are the shop's (content/settings/render.json). A
// lit lampshade is as bright as its lamp makes it in photographs, but always the same on the walk. And each
// has a colour of its own for the ground around a home that is seen from above at night.
//
// generate_eye.mjs makes the walk's of this file: all functions as shaders, and those of numbers alone, which
// are one expression each, as TypeScript, too.
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/math/vector.h"

namespace engine::eye {

// --- What time it looks like ---

// From 1 where the sun stands near the horizon to 0 where it is high, by the sine of its angle.
constexpr float HIGH_SUN = 0.5f, LOW_SUN = 0.2f;
inline float Evening(float height) {
    return std::clamp((HIGH_SUN - height) / (HIGH_SUN - LOW_SUN), 0.f, 1.f);
}

// --- What they see where no light is ---

// So much of it comes from all sides everywhere, if no more does: at night, and as a share of a clear sky's.
// More in the evening would hide that a low sun's light has a colour, and comes from one side.
constexpr float AT_NIGHT = 0.001f, BY_DAY = 0.095f, IN_LOW_SUN = 0.037f;
inline float LeastLight(float sky, float evening) {
    return AT_NIGHT + sky * (BY_DAY + (IN_LOW_SUN - BY_DAY) * evening);
}

// --- How bright a picture is ---

constexpr float USUAL = 1.52f;     // what the usual light of a room becomes before the film's curve
constexpr float DARK = 0.0045f;    // nobody gets used to the dark entirely
constexpr float DAZZLED = 0.375f;  // a low sun shines into people's eyes: the share that they see of the rest
inline float Exposure(float light, float evening) {
    return USUAL * (1 - (1 - DAZZLED) * evening) / (light + DARK);
}

// --- How far eyes get used to the colour of light ---

constexpr float USED_TO = 0.8f;  // but evenings keep their colour
// What a channel is multiplied by, where the room's light has so much of it against its brightness.
inline float Balance(float tint, float evening) {
    return std::pow(tint, -USED_TO * (1 - evening));
}

// --- How lights and darks end ---

// AgX (Sobotka, 2022) has soft ends, but greys colours; contrast and colour give them back.
constexpr float DARKEST = -12.47393f, BRIGHTEST = 4.026069f;  // that film shows, as powers of two
constexpr float CONTRAST = 2.86f, MIDDLE = 0.84f, WHITE = 0.69f, COLOR = 1.15f;
inline float Step(float light) {
    return std::clamp((std::log2(std::max(light, 1e-10f)) - DARKEST) / (BRIGHTEST - DARKEST), 0.f, 1.f);
}
inline float Curve(float x) {
    return (((((15.5f * x - 40.14f) * x + 31.96f) * x - 6.868f) * x + 0.4298f) * x + 0.1191f) * x - 0.00232f;
}
inline float Shade(float x) {
    return WHITE * std::pow(std::max(x, 0.f) / MIDDLE, CONTRAST);
}

inline Vector3 Mix(Vector3 color, Vector3 red, Vector3 green, Vector3 blue) {
    return Vector3{Vector3::Dot(color, red), Vector3::Dot(color, green), Vector3::Dot(color, blue)};
}
// The film's three layers see more than a channel each, and so does who looks at them.
inline Vector3 OntoFilm(Vector3 light) {
    return Mix(light, Vector3{0.5448f, 0.3738f, 0.0814f}, Vector3{0.1404f, 0.7541f, 0.1054f},
               Vector3{0.0888f, 0.1789f, 0.7323f});
}
inline Vector3 OffFilm(Vector3 layers) {
    return Mix(layers, Vector3{1.1271f, -0.1106f, -0.0165f}, Vector3{-0.1413f, 1.1578f, -0.0165f},
               Vector3{-0.1413f, -0.1106f, 1.2519f});
}
inline Vector3 OntoScreen(Vector3 color) {
    color = Mix(color, Vector3{1.6605f, -0.5876f, -0.0728f}, Vector3{-0.1246f, 1.1329f, -0.0083f},
                Vector3{-0.0182f, -0.1006f, 1.1187f});
    return color * COLOR +
           Vector3{1, 1, 1} * (Vector3::Dot(color, Vector3{0.2126f, 0.7152f, 0.0722f}) * (1 - COLOR));
}
// Light of a picture as a screen shows it. White is 1.
inline Vector3 Film(Vector3 light) {
    light = OntoFilm(light);
    light = OffFilm(Vector3{Curve(Step(light.x)), Curve(Step(light.y)), Curve(Step(light.z))});
    return OntoScreen(Vector3{Shade(light.x), Shade(light.y), Shade(light.z)});
}

// --- The wall beside a lamp ---

// It gets many times the light of its room, in which any wall would turn white. Eyes still see its colour,
// and the lampshade as the brightest thing: the share that is left of light that would look so white.
constexpr float UNCHANGED = 0.7f, WHITEST = 1.8f;
inline float BesideLamp(float white) {
    return white > UNCHANGED
               ? (WHITEST - (WHITEST - UNCHANGED) * std::exp((UNCHANGED - white) / (WHITEST - UNCHANGED))) /
                     white
               : 1;
}

// --- The sky that people have chosen ---

// They know it by its colours, and see its picture in these. Only at night a bright one is as dark as any:
// the share of it that is left, where its white would look like `white`. `mean` tells how bright it is.
inline float ChosenSky(float white, float mean) {
    return std::min(white / std::max(mean, 1e-4f), 1.f);
}

}  // namespace engine::eye
