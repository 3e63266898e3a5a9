#include "cloud/rendering/sky.h"

#include <algorithm>
#include <cmath>

#include "cloud/rendering/description.h"
#include "cloud/rendering/light.h"
#include "engine/graphics/eye.h"

namespace cloud::rendering {

using engine::PI;
using engine::Vector3;

namespace {

constexpr float SUNLIGHT = 12.7f;      // thousands of lux in a sun power of one
constexpr float CLOUDED = 1;           // power below which the sun's light comes from the whole sky
constexpr float NIGHT = 0.0008f;       // of the sky, besides what the description takes off
constexpr float PICTURE_LIGHT = 6;     // of a picture's white
constexpr float ROOM_COLOR = 0.3f;     // of the sky's colour that is seen from a room
constexpr float EVENING_COLOR = 0.5f;  // of the sun's, in all that it shines on outdoors when it is low
constexpr float USED_TO = 5500;        // kelvin
constexpr float TAKEN = 1.35f;         // times the least light, since what stands around keeps some off

Vector3 Glow(float kelvin) {
    const float t = kelvin / 100;
    const float red = t <= 66 ? 255 : 329.7f * std::pow(t - 60, -0.1332f);
    const float green = t <= 66 ? 99.47f * std::log(t) - 161.12f : 288.1f * std::pow(t - 60, -0.0755f);
    const float blue = t >= 66 ? 255 : t <= 19 ? 0 : 138.5f * std::log(t - 10) - 305.04f;
    const auto light = [](float channel) { return Linear(std::clamp(channel / 255, 0.f, 1.f)); };
    return {light(red), light(green), light(blue)};
}

Vector3 Mild(Vector3 color, float share) {
    return Vector3::One() * (Grey(color) * (1 - share)) + color * share;
}

float Smooth(float from, float to, float value) {
    const float t = std::clamp((value - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

Vector3 Mix(Vector3 a, Vector3 b, float share) {
    return a * (1 - share) + b * share;
}

// None when the shop has no such sky, or only a damaged one.
std::shared_ptr<const Texture> PictureOf(const std::string& id, Shop& shop) try {
    const auto record = shop.Record("materials", id);
    const std::string name = record ? record->value(Json::json_pointer("/low/android/etc2/high"), "") : "";
    const auto file = name.empty() ? std::nullopt : shop.File("materials", id, name);
    return file ? Texture::Read(*file, Texture::Kind::Colors) : nullptr;
} catch (const Json::exception&) {
    return nullptr;
}

// Of a glowing body, to eyes that are used to daylight.
Vector3 ColorOfKelvin(float kelvin) {
    const Vector3 color = Glow(std::clamp(kelvin, 1000.f, 40000.f)), white = Glow(USED_TO);
    return {color.x / white.x, color.y / white.y, color.z / white.z};
}

}  // namespace

Sky::Sky(const Json& environment, Shop& shop) {
    const Json& ibl = environment.at("ibl");
    const Json& layer = ibl.at("iblBackgroundLayer");
    picture = PictureOf(layer.value("hdrId", ""), shop);
    if (picture) mean = picture->Mean();
    if (layer.contains("iblOffset")) turn = Sound(layer.at("iblOffset").at("x")) * engine::RADIANS;
    brightness =
        std::clamp(SoundOr(layer, "iblLayerIntensity", 1) * SoundOr(ibl, "iblIntensity", 1), 0.f, 100.f);
    ReadSun(environment);
    leastLight = TAKEN * engine::eye::LeastLight(Daylight(), Evening());
}

void Sky::ReadSun(const Json& environment) {
    const Json& sun = environment.at("sun");
    const std::string kind = sun.at("sunType");
    if (kind == "disabled") brightness *= NIGHT;  // nothing else tells that it is night
    if (!environment.contains("locationAndTime") || !environment.at("locationAndTime").contains("direction"))
        return;
    toSun = SoundVector(environment.at("locationAndTime").at("direction")).Normalized();
    if (kind != "physical" || toSun.y <= 0) return;
    const Vector3 color = ColorOfKelvin(SoundOr(sun, "sunTemperature", USED_TO));
    const float power = std::clamp(Sound(sun.at("sunPower")), 0.f, 100.f);
    if (power < CLOUDED) {
        clouds = power * SUNLIGHT / PI;
    } else {
        sunlight = color * (power * SUNLIGHT);
        haze = color / Highest(color);
    }
}

float Sky::Evening() const {
    return HasSun() ? engine::eye::Evening(toSun.y) : 0;
}

// The colours that the editor shows too, in thousands of candela.
Vector3 Sky::Air(Vector3 way) const {
    return picture ? Pictured(way) * (PICTURE_LIGHT * brightness) : ClearAir(way);
}

Vector3 Sky::Pictured(Vector3 way) const {
    const float across = (std::atan2(way.x, way.z) + turn) / (2 * PI) + 0.5f,
                up = std::asin(std::clamp(way.y, -1.f, 1.f)) / PI + 0.5f;
    return picture->At({across, std::clamp(up, 0.002f, 0.998f)});
}

Vector3 Sky::ClearAir(Vector3 way) const {
    const float rise = std::pow(std::max(way.y, 0.f), 0.55f);
    const Vector3 clear = Mix({4.6f, 5.2f, 5.9f}, {1.1f, 2, 4.2f}, rise);
    // A low sun colours the air around it.
    const float nearSun = std::pow(std::max(Vector3::Dot(way, toSun), 0.f), 4.f);
    return Vector3::Scale(clear, Mix(Vector3::One(), haze, 0.6f * nearSun + 0.4f * (1 - rise))) * brightness +
           Vector3::One() * clouds;
}

float Sky::Daylight() const {
    return Grey(ClearAir(Vector3::Up()));
}

Vector3 Sky::Light(Vector3 way) const {
    const Vector3 air = Air(way), ground = Vector3{2.6f, 2.5f, 2.3f} * (brightness + clouds / 5);
    return AtLeast(Mild(picture ? air : Mix(air, ground, Smooth(0, -0.16f, way.y)), ROOM_COLOR));
}

Vector3 Sky::AtLeast(Vector3 light) const {
    const auto seen = [this](float channel) {
        return std::sqrt(channel * channel + leastLight * leastLight);
    };
    return {seen(light.x), seen(light.y), seen(light.z)};
}

Vector3 Sky::View(Vector3 way, bool isSeenFromRoom, Vector3 white) const {
    if (picture) {
        const float light = PICTURE_LIGHT * brightness;
        return Vector3::Scale(Pictured(way), white) *
               engine::eye::ChosenSky(light / Grey(white), Highest(mean));
    }
    const Vector3 sky = Mild(Air(way), isSeenFromRoom ? ROOM_COLOR : 0.85f);
    const float angle = std::atan2(way.x, way.z) + turn, height = way.y;
    const float crowns = 0.045f + 0.03f * std::sin(5 * angle + 1.3f) + 0.02f * std::sin(13 * angle) +
                         0.01f * std::sin(31 * angle + 0.7f);
    const float leaves =
        std::sin(41 * angle + 3 * std::sin(50 * height)) * std::sin(70 * height + 3 * std::sin(19 * angle));
    const Vector3 trees = Mix({0.55f, 0.7f, 0.32f}, {1.6f, 1.8f, 0.95f}, 0.5f + 0.5f * leaves);
    const Vector3 park = Mix(trees, {2.8f, 3, 1.9f}, Smooth(0, -0.06f, height + 0.01f * std::sin(9 * angle)));
    const Vector3 seen = Mix(sky, park * (brightness + clouds / 5), Smooth(0.015f, -0.015f, height - crowns));
    return Vector3::Scale(seen, Mix(Vector3::One(), haze, EVENING_COLOR * Evening()));
}

}  // namespace cloud::rendering
