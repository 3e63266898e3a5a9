#include "cloud/rendering/path_tracer.h"

#include <array>

#include "cloud/rendering/directions.h"
#include "cloud/rendering/light.h"

namespace cloud::rendering {
namespace {

constexpr int MOST_BOUNCES = 10, MOST_PANES = 32;
constexpr float NEAR = 1;        // metres within which a surface is looked at closely
constexpr float DULL = 0.65f;    // roughness from which on nothing is reflected that one could see
constexpr float BLURRED = 0.3f;  // roughness from which on reflections show no details
constexpr float GIVEN = 0.4f;    // of the sky's light, to white things: walls see half of it at most
constexpr float MIRROR = 0.15f;  // roughness up to which metal shows others rather than itself
constexpr float SHARP = 0.05f;   // roughness up to which reflections aren't blurred at all

float Lowest(Vector3 color) {
    return std::min({color.x, color.y, color.z});
}
Vector3 Mix(Vector3 a, Vector3 b, float share) {
    return a * (1 - share) + b * share;
}
// How much more is reflected the flatter light falls in (Schlick, 1994).
float Glance(float facing) {
    const float flat = 1 - std::clamp(facing, 0.f, 1.f), square = flat * flat;
    return square * square * flat;
}

// The normal of one of the tiny mirrors that a rough surface consists of, as they are seen from a direction.
// All is measured along two directions across the surface and its normal (Heitz, 2018).
Vector3 TinyMirror(Vector3 seen, float rough, Vector2 chance) {
    const Vector3 view = Vector3{rough * seen.x, rough * seen.y, seen.z}.Normalized();
    const float flat = view.x * view.x + view.y * view.y;
    const Vector3 one = flat > 1e-9f ? Vector3{-view.y, view.x, 0} / std::sqrt(flat) : Vector3{1, 0, 0};
    const Vector3 two = Vector3::Cross(view, one);
    Vector2 disc = InDisc(chance);
    const float share = 0.5f * (1 + view.z);
    disc.y = (1 - share) * std::sqrt(std::max(0.f, 1 - disc.x * disc.x)) + share * disc.y;
    const float up = std::sqrt(std::max(0.f, 1 - disc.LengthSquared()));
    const Vector3 bent = one * disc.x + two * disc.y + view * up;
    return Vector3{rough * bent.x, rough * bent.y, std::max(bent.z, 1e-6f)}.Normalized();
}

}  // namespace

class PathTracer::Path {
public:
    Path(const PathTracer& tracer, const Ray& ray, Dice& dice)
        : tracer(tracer), dice(dice), eye(ray), ray(ray) {}

    Finding Follow() {
        while (bounce < MOST_BOUNCES && GoOn()) {
        }
        Remember();
        return finding;
    }

private:
    // What comes after a stop is the light there, but for the sun's.
    struct Stop {
        Vector3 place, normal, weight, before;
    };

    // To the next surface, and off it. False at the path's end.
    bool GoOn() {
        Hit hit;
        // A path must end: beyond so many panes there are no more, nor bulbs.
        const bool meetsAll = !origin && panes < MOST_PANES;
        if (!tracer.scene.Meet(ray, meetsAll ? Scene::Of::Everything : Scene::Of::WhatKeepsLightOff, hit)) {
            MeetSky();
            return false;
        }
        if (hit.surface->isGlass) {
            PassGlass(hit);
            return true;
        }
        if (!origin) AddGlow(*hit.surface);

        const Surface& surface = *hit.surface;
        const float facing = -Vector3::Dot(ray.way, hit.normal);
        const Vector3 color = surface.ColorAt(hit.texture);
        const Vector3 dull = color * (1 - surface.metallic),
                      shine = Mix(Vector3::One() * 0.04f, color, surface.metallic);
        const Vector3 mirrored =
            shine + (Vector3::One() - shine) * (Glance(facing) * (1 - surface.roughness * 0.8f));
        if (isLooking && !(surface.metallic > 0.5f && surface.roughness < MIRROR)) See(hit);

        Vector3 normal = hit.normal, side = hit.side;
        if (surface.isThin && dice.One() < 0.5f) {
            normal = -normal;
            side = -side;
        }
        const Vector3 place = hit.place + side * STEP_OFF;
        if (Highest(dull) > 0 && !GatherLight(hit, place, normal, dull)) return false;

        const bool hasShine = surface.roughness <= DULL || surface.metallic > 0;
        const float shining = Highest(mirrored);
        const float chance = !hasShine ? 0
                             : surface.metallic > 0.95f
                                 ? 1
                                 : std::clamp(shining / (shining + Highest(dull)), 0.05f, 0.95f);
        const Vector2 which = dice.Pair(), where = dice.Pair();
        if (which.x < chance) {
            if (!Reflect(hit, shine, chance, where)) return false;
        } else {
            const Vector3 rest = hasShine ? Vector3::Scale(dull, Vector3::One() - mirrored) : dull;
            weight = Vector3::Scale(weight, rest) / (1 - chance);
            ray = {place, AroundNormal(normal, where)};
            if (Vector3::Dot(ray.way, side) <= 0) return false;
            origin = {place, normal};
            isBlurred = true;
        }
        if (++bounce <= 3) return true;
        const float survival = std::min(Highest(weight), 0.95f);
        weight = weight / survival;
        return which.y < survival;
    }

    void MeetSky() {
        const Sky& sky = tracer.home.sky;
        if (isLooking) {
            const Vector3 seen = sky.View(ray.way, isElsewhere ? tracer.whiteBehindGlass : tracer.white);
            Add(seen);
            // In the open it counts as what it gives, however dark it looks.
            See(isElsewhere ? Vector3::One() : ColorOf(seen, sky.Light(ray.way) * GIVEN), -eye.way);
        } else if (!origin || !tracer.sources.IsWindow(origin->place, ray.way)) {
            Add(sky.Light(ray.way));
        }
    }

    void See(const Hit& hit) {
        const bool isShining = hit.surface->glow.LengthSquared() > 0;
        See(isShining ? Vector3::One() : hit.surface->ColorAt(hit.texture), hit.normal);
    }
    void See(Vector3 color, Vector3 normal) {
        finding.color = color;
        finding.normal = normal;
        finding.isBehindGlass = isElsewhere;
        isLooking = false;
    }

    // A pane reflects little, but at night one sees it. So more rays follow reflections than would by chance.
    void PassGlass(const Hit& hit) {
        constexpr float LEAST = 0.2f;
        ++panes;
        const float mirrored = 0.04f + 0.96f * Glance(std::fabs(Vector3::Dot(ray.way, hit.side)));
        const float chance = isLooking ? std::max(mirrored, LEAST) : mirrored;
        const Vector3 behind = hit.place - hit.side * STEP_OFF;
        if (isLooking) GoThrough(*hit.surface);
        if (dice.One() < chance) {
            if (isLooking) LookThrough(behind);
            weight = weight * (mirrored / chance);
            ray = {hit.place + hit.side * STEP_OFF, Vector3::Reflect(ray.way, hit.side)};
        } else {
            weight = Vector3::Scale(weight, Mix(Vector3::One(), hit.surface->color, 0.15f)) *
                     (0.98f * (1 - mirrored) / (1 - chance));
            ray.from = behind;
        }
    }

    // Through a window people see from their room into another light, or from outdoors into a room, and
    // through the next one back.
    void GoThrough(const Surface& pane) {
        const float outwards = Vector3::Dot(ray.way, pane.outwards);
        if (firstOutwards == 0) firstOutwards = outwards;
        if (outwards != 0) isElsewhere = outwards * firstOutwards > 0;
    }

    // The picture shows what is behind the pane, also to a ray that goes on elsewhere.
    void LookThrough(Vector3 behind) {
        Hit hit;
        if (!tracer.scene.Meet({behind, ray.way}, Scene::Of::WhatKeepsLightOff, hit))
            return See(Vector3::One(), -eye.way);
        See(hit);
    }

    // False when the rest of the path is known.
    bool GatherLight(const Hit& hit, Vector3 place, Vector3 normal, Vector3 dull) {
        const LightSources& sources = tracer.sources;
        Add(Vector3::Scale(dull, sources.FromSun(hit, normal, origin, dice)));
        const bool isFar = bounce > 1 || (hit.place - ray.from).LengthSquared() > NEAR * NEAR;
        if (bounce > 0 && isBlurred && isFar) {
            const Vector2 offset = dice.Pair();
            const auto known =
                tracer.cache.Mean(place, normal, {offset.x - 0.5f, dice.One() - 0.5f, offset.y - 0.5f});
            if (known) Add(Vector3::Scale(dull, *known));
            if (known) return false;
        }
        stops[stopCount++] = {place, normal, Vector3::Scale(weight, dull), finding.light};
        const float exposure = origin ? 0 : tracer.exposure;
        Add(Vector3::Scale(dull, sources.FromSky(place, normal, dice) +
                                     sources.FromLamps(place, normal, tracer.worthARay, exposure, dice) +
                                     sources.FromSunSpots(place, normal, dice)));
        return true;
    }

    bool Reflect(const Hit& hit, Vector3 shine, float chance, Vector2 where) {
        const float rough = std::max(hit.surface->roughness * hit.surface->roughness, 1e-3f);
        const auto [right, up] = Across(hit.normal);
        const Vector3 seen = -ray.way;
        const Vector3 tiny =
            TinyMirror({Vector3::Dot(seen, right), Vector3::Dot(seen, up), Vector3::Dot(seen, hit.normal)},
                       rough, where);
        // A few rays that stray would dot the edges of what a mirror shows.
        const Vector3 mirror =
            hit.surface->roughness <= SHARP ? hit.normal : right * tiny.x + up * tiny.y + hit.normal * tiny.z;
        Vector3 way = Vector3::Reflect(ray.way, mirror);
        // Where the normal leans far from its triangle, or a tiny mirror far from both, the next one throws
        // out again what this one throws below the surface.
        for (const Vector3 outwards : {hit.side, hit.normal}) {
            if (Vector3::Dot(way, outwards) < 0) way = Vector3::Reflect(way, outwards);
        }
        const float out = Vector3::Dot(way, hit.normal);
        if (out <= 0) return false;
        const float unshadowed = 2 * out / (out + std::sqrt(rough * rough + (1 - rough * rough) * out * out));
        const float facing = Vector3::Dot(way, (way - ray.way).Normalized());
        const Vector3 reflected = shine + (Vector3::One() - shine) * Glance(facing);
        weight = Vector3::Scale(weight, reflected) * (unshadowed / chance);
        ray = {hit.place + hit.side * STEP_OFF, way};
        origin.reset();
        isBlurred = isBlurred || hit.surface->roughness > BLURRED;
        return true;
    }

    void AddGlow(const Surface& surface) {
        Add(surface.isShade ? Capped(surface.glow, tracer.brightestShade) : surface.glow);
    }

    void Add(Vector3 light) {
        light = Vector3::Scale(light, weight);
        if (!(Highest(light) < 1e6f)) return;
        const float most = finding.isBehindGlass ? tracer.brightestBehindGlass : tracer.brightest;
        finding.light += bounce > 0 ? Capped(light, most) : light;
    }

    void Remember() {
        for (int i = 0; i < stopCount; ++i) {
            const auto& [place, normal, share, before] = stops[i];
            const Vector3 light = finding.light - before;
            if (Lowest(share) > 0.01f)
                tracer.cache.Add(place, normal, {light.x / share.x, light.y / share.y, light.z / share.z});
        }
    }

    const PathTracer& tracer;
    Dice& dice;
    const Ray eye;
    Ray ray;
    Vector3 weight = Vector3::One();
    std::optional<LightSources::Origin> origin;  // none while the ray shows a picture of what it meets
    bool isBlurred = false;                      // no details are seen any more
    bool isLooking = true;                       // no surface yet that the picture shows
    int bounce = 0, panes = 0;
    float firstOutwards = 0;   // through the first window; none before
    bool isElsewhere = false;  // in another light than who looks
    std::array<Stop, MOST_BOUNCES> stops;
    int stopCount = 0;
    Finding finding;
};

PathTracer::PathTracer(const Home& home, int threads)
    : home(home), scene(home, threads), sources(home, scene, threads), cache(home.size) {}

Finding PathTracer::Follow(const Ray& ray, Dice& dice) const {
    return Path(*this, ray, dice).Follow();
}

}  // namespace cloud::rendering
