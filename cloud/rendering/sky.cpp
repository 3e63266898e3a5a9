#include "cloud/rendering/sky.h"

#include <algorithm>
#include <cmath>

#include "app/view/light/daylight.h"
#include "cloud/rendering/description.h"
#include "cloud/rendering/film.h"
#include "cloud/rendering/light.h"
#include "engine/graphics/clear_sky.h"
#include "engine/graphics/eye.h"

namespace cloud::rendering {

using engine::PI;
using engine::Vector3;
namespace clear_sky = engine::clear_sky;

namespace {

constexpr float SUNLIGHT = 12.7f;      // thousands of lux in a sun power of one
constexpr float CLOUDED = 1;           // power below which the sun's light comes from the whole sky
constexpr float SET = -0.1f;           // height below which the sun gives no light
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
        Vector3::One() *
        std::clamp(SoundOr(layer, "iblLayerIntensity", 1) * SoundOr(ibl, "iblIntensity", 1), 0.f, 100.f);
    ReadSun(environment);
    leastLight = TAKEN * engine::eye::LeastLight(Daylight(), Evening());
}

void Sky::ReadSun(const Json& environment) {
    const Json& sun = environment.at("sun");
    const std::string kind = sun.at("sunType");
    if (kind == "disabled") {  // nothing else tells that it is night
        const app::Daylight& night = app::Daylight::Of(app::LightMode::night);
        brightness = Linear(night.sky) * night.skylight;
    }
    if (!environment.contains("locationAndTime") || !environment.at("locationAndTime").contains("direction"))
        return;
    toSun = SoundVector(environment.at("locationAndTime").at("direction")).Normalized();
    if (kind != "physical" || toSun.LengthSquared() == 0 || toSun.y < SET) return;
    // Days begin and end with the sun on the horizon, or just below by rounding.
    toSun.y = std::max(toSun.y, 0.f);
    toSun = toSun.Normalized();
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
    return picture ? Vector3::Scale(Pictured(way), brightness) * clear_sky::PICTURE_WHITE : ClearAir(way);
}

Vector3 Sky::Pictured(Vector3 way) const {
    const float across = (std::atan2(way.x, way.z) + turn) / (2 * PI) + 0.5f,
                up = std::asin(std::clamp(way.y, -1.f, 1.f)) / PI + 0.5f;
    return picture->At({across, std::clamp(up, 0.002f, 0.998f)});
}

Vector3 Sky::ClearAir(Vector3 way) const {
    // A low sun colours the air around it.
    const float nearSun = std::pow(std::max(Vector3::Dot(way, toSun), 0.f), 4.f);
    const float hazy = 0.6f * nearSun + 0.4f * (1 - clear_sky::ShareOfBlue(way.y));
    const Vector3 color = Vector3::Scale(brightness, Vector3::Lerp(Vector3::One(), haze, hazy));
    return Vector3::Scale(clear_sky::Air(way.y), color) + Vector3::One() * clouds;
}

float Sky::Daylight() const {
    return Grey(ClearAir(Vector3::Up()));
}

Vector3 Sky::Light(Vector3 way) const {
    Vector3 light = Air(way);
    if (!picture) {
        const Vector3 ground = Vector3::Scale(clear_sky::Ground(), OnGround());
        light = Vector3::Lerp(light, ground, clear_sky::ShareOfGround(way.y));
    }
    return AtLeast(clear_sky::Mild(light, clear_sky::ROOM_COLOR));
}

Vector3 Sky::AtLeast(Vector3 light) const {
    const auto seen = [this](float channel) {
        return std::sqrt(channel * channel + leastLight * leastLight);
    };
    return {seen(light.x), seen(light.y), seen(light.z)};
}

Vector3 Sky::View(Vector3 way, const std::optional<Vector3>& white) const {
    if (picture) {
        const float light = clear_sky::PICTURE_WHITE * Highest(brightness), brightest = Highest(mean);
        if (!white) return Pictured(way) * (light / (2 * std::max(brightest, 1e-4f)));
        const float share = engine::eye::ChosenSky(light / Grey(*white), brightest);
        return Vector3::Scale(LightOf(Pictured(way) * share), *white);
    }
    const float along = std::atan2(way.x, way.z) + turn;
    const Vector3 sky = clear_sky::Mild(Air(way), clear_sky::ROOM_COLOR),
                  park = Vector3::Scale(clear_sky::Park(way.y, along), OnGround());
    const Vector3 seen = Vector3::Lerp(sky, park, clear_sky::ShareOfPark(way.y, along));
    return Vector3::Scale(seen, Vector3::Lerp(Vector3::One(), haze, EVENING_COLOR * Evening()));
}

}  // namespace cloud::rendering
