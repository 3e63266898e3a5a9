#include "cloud/rendering/sky.h"

#include <algorithm>
#include <cmath>

#include "cloud/rendering/numbers.h"

namespace cloud::rendering {

using engine::PI;
using engine::Vector3;

namespace {

constexpr float SUNLIGHT = 12.7f;   // thousands of lux in a sun power of one
constexpr float NIGHT = 0.02f;      // of the sky, besides what the description takes off
constexpr float PICTURE_LIGHT = 6;  // of a picture's white
constexpr float USED_TO = 5500;     // kelvin

Vector3 Glow(float kelvin) {
    const float t = kelvin / 100;
    const float red = t <= 66 ? 255 : 329.7f * std::pow(t - 60, -0.1332f);
    const float green = t <= 66 ? 99.47f * std::log(t) - 161.12f : 288.1f * std::pow(t - 60, -0.0755f);
    const float blue = t >= 66 ? 255 : t <= 19 ? 0 : 138.5f * std::log(t - 10) - 305.04f;
    const auto light = [](float channel) { return Linear(std::clamp(channel / 255, 0.f, 1.f)); };
    return {light(red), light(green), light(blue)};
}

// Eyes used to a room hardly see that the sky is blue.
Vector3 Mild(Vector3 color) {
    const float grey = Vector3::Dot(color, {0.2126f, 0.7152f, 0.0722f});
    return Vector3::One() * grey * 0.7f + color * 0.3f;
}

float Smooth(float from, float to, float value) {
    const float t = std::clamp((value - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

Vector3 Mix(Vector3 a, Vector3 b, float share) {
    return a * (1 - share) + b * share;
}

}  // namespace

Vector3 ColorOfKelvin(float kelvin) {
    const Vector3 color = Glow(std::clamp(kelvin, 1000.f, 40000.f)), white = Glow(USED_TO);
    return {color.x / white.x, color.y / white.y, color.z / white.z};
}

Sky::Sky(const Json& environment, Shop& shop) {
    const Json& ibl = environment.at("ibl");
    const Json& layer = ibl.at("iblBackgroundLayer");
    const std::string id = layer.value("hdrId", "");
    if (const auto record = shop.Record("materials", id)) {
        const std::string name = record->value(Json::json_pointer("/low/android/etc2/high"), "");
        const auto file = name.empty() ? std::nullopt : shop.File("materials", id, name);
        if (file) picture = Texture::Read(*file, Texture::Kind::Colors);
    }
    if (layer.contains("iblOffset")) turn = Sound(layer.at("iblOffset").at("x")) * engine::RADIANS;
    brightness =
        std::clamp(SoundOr(layer, "iblLayerIntensity", 1) * SoundOr(ibl, "iblIntensity", 1), 0.f, 100.f);

    const Json& sun = environment.at("sun");
    const std::string kind = sun.at("sunType");
    if (kind == "disabled") brightness *= NIGHT;  // nothing else tells that it is night
    if (!environment.contains("locationAndTime") || !environment.at("locationAndTime").contains("direction"))
        return;
    toSun = SoundVector(environment.at("locationAndTime").at("direction")).Normalized();
    if (kind == "physical" && toSun.y > 0) {
        const float power = std::clamp(Sound(sun.at("sunPower")), 0.f, 100.f);
        sunlight = ColorOfKelvin(SoundOr(sun, "sunTemperature", USED_TO)) * (power * SUNLIGHT);
    }
}

// The colours that the editor shows too.
Vector3 Sky::Light(Vector3 way, bool isSeenFromRoom) const {
    const float angle = std::atan2(way.x, way.z) + turn;
    if (picture) {
        const float height = std::asin(std::clamp(way.y, -1.f, 1.f));
        return Mild(picture->At({angle / (2 * PI) + 0.5f, std::clamp(height / PI + 0.5f, 0.002f, 0.998f)})) *
               (PICTURE_LIGHT * brightness);
    }
    const float rise = std::pow(std::max(way.y, 0.f), 0.55f), fall = Smooth(0, -0.16f, way.y);
    const Vector3 above = Mix({4.6f, 5.2f, 5.9f}, {1.1f, 2, 4.2f}, rise);
    const Vector3 land = Mix(above, {2.6f, 2.5f, 2.3f}, fall);
    if (!isSeenFromRoom) return Mild(land) * brightness;
    const float trees = 0.04f + 0.018f * std::sin(5 * angle + 1.3f) + 0.012f * std::sin(13 * angle) +
                        0.007f * std::sin(31 * angle + 0.7f);
    const Vector3 garden = Mix({0.9f, 1.15f, 0.75f}, land, fall);
    return Mild(Mix(land, garden, Smooth(0.012f, -0.012f, way.y - trees))) * brightness;
}

}  // namespace cloud::rendering
