#include "cloud/rendering/light_sources.h"

#include <algorithm>
#include <array>

#include "cloud/rendering/light.h"
#include "cloud/rendering/parallel.h"
#include "cloud/rendering/seen_opening.h"
#include "engine/graphics/eye.h"

namespace cloud::rendering {

using engine::INFINITE;
using engine::PI;

namespace {

constexpr float GLASS = 0.86f;        // how much light a window lets through
constexpr float SUN_RADIUS = 0.009f;  // radians; a little hazy, for soft edges
constexpr uint32_t LOOKS = 96;        // from in and around a cube, at each source
constexpr uint32_t TRIES = 960;       // to find so many places in a room
constexpr float MOST_LOOKS = 3e7f;
constexpr float HIDDEN = 0.03f;  // the share that a hidden lamp's light counts with
constexpr size_t MOST_CUBES = 200'000;

Vector3 PointOn(const Lamp& lamp, Vector2 chance) {
    const auto place = static_cast<size_t>(chance.x * static_cast<float>(lamp.places.size()));
    const Vector2 along = InTriangle(chance);
    return lamp.places[place] + lamp.edges[0] * (along.x - 1.f / 3) + lamp.edges[1] * (along.y - 1.f / 3);
}

// The light that arrives over such a way, against that of a point a metre away.
float Reach(const Lamp& lamp, Vector3 way) {
    return 1 / (way.LengthSquared() + lamp.spread * lamp.spread);
}

// How much of its light a lamp sends to who sees it in this direction.
float ShareTo(const Lamp& lamp, Vector3 way) {
    // More from one side gives a room its form, or its walls would run into one another.
    if (lamp.isLeastLight) return 1 + Vector3::Dot(way, {0.6f, 0, 0.25f});
    return std::clamp((std::fabs(way.y) - 0.45f) * 4, lamp.toSides, 1.f);
}

// One of the sources, by its weight. Answers it with the sum of all weights by its own, or nothing.
template <class Sources, class Weigh>
auto Choose(const Sources& sources, float chance, const Weigh& weigh) {
    float all = 0;
    for (const auto& one : sources) all += weigh(one);
    std::pair<decltype(&sources[0]), float> chosen{nullptr, 0};
    float rest = chance * all;
    for (const auto& one : sources) {
        const float weight = weigh(one);
        if (!(weight > 0)) continue;
        chosen = {&one, all / weight};
        if ((rest -= weight) < 0) break;
    }
    return chosen;
}

}  // namespace

LightSources::LightSources(const Home& home, const Scene& scene, int threads)
    : home(home), scene(scene), lowest(home.size.min), lamps(home.lamps) {
    ForEach(static_cast<int>(lamps.size()), threads, [&](int i) {
        Lamp& lamp = lamps[static_cast<size_t>(i)];
        if (lamp.isLeastLight) lamp.intensity *= LackingLight(lamp);
    });
    std::erase_if(lamps, [](const Lamp& lamp) { return !(Highest(lamp.intensity) > 0); });
    for (const Opening& one : home.openings)
        sunlitAreas.push_back(std::fabs(Vector3::Dot(Vector3::Cross(one.across, one.up), home.sky.toSun)));
    const Vector3 size = home.size.Size();
    const auto sources = static_cast<float>(2 * home.openings.size() + lamps.size());
    size_t count = 0;
    for (;; side *= 1.3f) {
        count = 1;
        for (int axis = 0; axis < 3; ++axis) {
            counts[axis] = static_cast<int>(std::min(size[axis] / side, 1000.f)) + 1;
            count *= static_cast<size_t>(counts[axis]);
        }
        const float looks = static_cast<float>(count) * (sources * LOOKS + TRIES);
        if (count == 1 || (count <= MOST_CUBES && looks <= MOST_LOOKS)) break;
    }
    cubes.resize(count);
    ForEach(static_cast<int>(count), threads, [&](int cube) { LookAround(static_cast<size_t>(cube)); });
}

// Furniture may fill most of a part of the ceiling: inside it no window is seen, and all around is near. What
// counts is how it is beside that.
float LightSources::LackingLight(const Lamp& lamp) const {
    std::array<float, 16> lacking;
    for (uint32_t i = 0; i < lacking.size(); ++i) {
        const Vector3 place = PointOn(lamp, Dice(0, i).Pair());
        const float missing = home.IsDay() ? MissingDaylight(place) : 1;
        lacking[i] = missing > 0 ? missing * TakenAround(place) : 0;
    }
    const auto lowerQuartile = lacking.begin() + lacking.size() / 4;
    std::nth_element(lacking.begin(), lowerQuartile, lacking.end());
    return *lowerQuartile;
}

// By day windows bring more than the least light, but not behind a wardrobe, around a corner, or to the far
// end of a long corridor. It fades in, or a window a centimetre wider would make another picture.
float LightSources::MissingDaylight(Vector3 place) const {
    constexpr uint32_t LOOKS_OUT = 32;  // at each window
    constexpr float FAINT = 0.03f;      // from a square metre of window, six metres away
    float daylight = 0;
    for (const Opening& one : home.openings) {
        const float whole = one.Area() / (one.Middle() - place).LengthSquared();
        for (uint32_t i = 0; i < LOOKS_OUT; ++i) {
            const Vector2 where = Dice(0, i).Pair();
            const Vector3 way = one.corner + one.across * where.x + one.up * where.y - place;
            if (scene.IsFree(place, way.Normalized(), INFINITE)) daylight += whole / LOOKS_OUT;
        }
        if (daylight > FAINT) return 0;
    }
    return (1 - daylight / FAINT) * (1 - daylight / FAINT);
}

// How much light it takes until a white wall has as much as a square metre of ceiling sends: the more, the
// darker and the nearer all around is.
float LightSources::TakenAround(Vector3 place) const {
    constexpr int LOOKS_AROUND = 256;
    constexpr float USUAL_DISTANCE = 2.5f;
    constexpr float MOST = 4;  // a black closet a metre wide; what is narrower is in a piece of furniture
    float taken = 0, distance = 0;
    for (uint32_t i = 0; i < LOOKS_AROUND; ++i) {
        Hit hit;
        if (!scene.Meet({place, OnSphere(Dice(0, i).Pair())}, Scene::Of::WhatKeepsLightOff, hit)) continue;
        taken += 1 - Grey(hit.surface->ColorAt(hit.texture));
        distance += (hit.place - place).Length();
    }
    return std::min(taken * USUAL_DISTANCE / std::max(distance, 1.f), MOST);
}

Vector3 LightSources::CubeCorner(size_t cube) const {
    const auto down = static_cast<size_t>(counts[2]), across = static_cast<size_t>(counts[1]);
    return lowest + Vector3{static_cast<float>(cube / down / across),
                            static_cast<float>(cube / down % across), static_cast<float>(cube % down)} *
                        side;
}

size_t LightSources::CubeAt(Vector3 place) const {
    size_t cube = 0;
    for (int axis = 0; axis < 3; ++axis) {
        const int at = std::clamp(static_cast<int>((place[axis] - lowest[axis]) / side), 0, counts[axis] - 1);
        cube = cube * static_cast<size_t>(counts[axis]) + static_cast<size_t>(at);
    }
    return cube;
}

// Most windows and lamps are in other rooms; rays to them would be wasted. Of some cubes only a sliver is in
// the room, so the eyes also stand half a cube around it. Those outdoors miss the room's windows, and see
// those of others: they only count where there is no room.
void LightSources::LookAround(size_t cube) {
    struct Look {
        Vector3 eye;
        Vector2 where;  // on the source
    };
    const Vector3 corner = CubeCorner(cube) - Vector3::One() * (side / 2);
    const uint32_t tries = home.openings.empty() ? LOOKS : TRIES;
    std::vector<Look> everywhere, indoors;
    for (uint32_t i = 0; i < tries && indoors.size() < LOOKS; ++i) {
        Dice dice(static_cast<uint32_t>(cube), i);
        const Vector2 ground = dice.Pair();
        const Vector3 eye = corner + Vector3{ground.x, dice.One(), ground.y} * (2 * side);
        const Look look{eye, dice.Pair()};
        if (i < LOOKS) everywhere.push_back(look);
        if (!scene.IsFree(eye, Vector3::Up(), INFINITE)) indoors.push_back(look);
    }
    if (indoors.empty()) indoors = everywhere;
    const auto look = [](std::vector<Seen>& list, size_t count, const std::vector<Look>& looks,
                         const auto& see) {
        for (uint32_t source = 0; source < count; ++source) {
            float seen = 0;
            for (const auto& [eye, where] : looks) seen += see(source, eye, where);
            if (seen > 0) list.push_back({source, seen / static_cast<float>(looks.size())});
        }
    };
    const auto isFreeUpTo = [&](Vector3 eye, Vector3 target, float before, Scene::Of things) {
        const Vector3 way = target - eye;
        const float distance = way.Length();
        return scene.IsFree(eye, way / distance, distance - before, things);
    };
    Sights& sights = cubes[cube];
    look(sights.openings, home.openings.size(), indoors, [&](uint32_t source, Vector3 eye, Vector2 where) {
        const Opening& one = home.openings[source];
        const Vector3 way = one.corner + one.across * where.x + one.up * where.y - eye;
        return scene.IsFree(eye, way.Normalized(), INFINITE);
    });
    // Some light may come past what hides a lamp. It must not end at a cube's side.
    look(sights.lamps, lamps.size(), everywhere, [&](uint32_t source, Vector3 eye, Vector2 where) {
        const Lamp& lamp = lamps[source];
        const Vector3 shining = PointOn(lamp, where);
        const bool isFree = isFreeUpTo(eye, shining, 0, Scene::Of::WhatKeepsLamplightOff);
        return Grey(lamp.intensity) / PI * Reach(lamp, shining - eye) * (isFree ? 1 : HIDDEN);
    });
    if (!home.sky.HasSun()) return;
    look(sights.spots, home.openings.size(), indoors, [&](uint32_t source, Vector3 eye, Vector2 where) {
        Hit spot;
        return FindSunSpot(source, where, spot) &&
               isFreeUpTo(eye, spot.place, 0.05f, Scene::Of::WhatKeepsLightOff);
    });
    float all = 0;
    for (Seen& one : sights.spots) all += one.weight *= sunlitAreas[one.source];
    for (Seen& one : sights.spots) one.weight /= std::max(all, 1e-6f);
}

// --- The sky ---

Vector3 LightSources::FromSky(Vector3 place, Vector3 normal, Dice& dice) const {
    const Vector2 which = dice.Pair(), where = dice.Pair();
    const std::vector<Seen>& openings = SightsFrom(place).openings;
    const auto [chosen, rarity] = Choose(openings, which.x, [&](const Seen& one) {
        // Roughly its solid angle; exactly only for the one that is chosen.
        const Opening& opening = home.openings[one.source];
        const Vector3 middle = opening.Middle() - place;
        const float area = opening.Area(), reach = opening.across.Length() / 2 + opening.up.Length() / 2;
        const bool isBehind = Vector3::Dot(middle, normal) < -reach;
        return isBehind ? 0 : one.weight * area / (middle.LengthSquared() + area / 4);
    });
    if (!chosen) return {};
    const SeenOpening opening(home.openings[chosen->source], place);
    if (opening.Size() < 1e-5f) return {};
    const Vector3 way = opening.Direction(where);
    const float slant = Vector3::Dot(way, normal);
    if (!(slant > 0) || OpeningOn(openings, place, way) != chosen || !scene.IsFree(place, way, INFINITE))
        return {};
    return home.sky.Light(way) * (GLASS * slant / PI * opening.Size() * rarity);
}

// The first in the list through which the ray leads.
const LightSources::Seen* LightSources::OpeningOn(const std::vector<Seen>& openings, Vector3 place,
                                                  Vector3 way) const {
    for (const Seen& seen : openings) {
        const Opening& one = home.openings[seen.source];
        const Vector3 normal = Vector3::Cross(one.across, one.up);
        const float distance = Vector3::Dot(one.corner - place, normal) / Vector3::Dot(way, normal);
        if (!(distance > 0)) continue;
        const Vector3 inside = place + way * distance - one.corner;
        const float x = Vector3::Dot(inside, one.across) / one.across.LengthSquared(),
                    y = Vector3::Dot(inside, one.up) / one.up.LengthSquared();
        constexpr float EDGE = 1e-4f;
        if (x >= -EDGE && x <= 1 + EDGE && y >= -EDGE && y <= 1 + EDGE) return &seen;
    }
    return nullptr;
}

// --- Lamps ---

// Each lamp gets rays by its own light alone: one behind a wall, however near, takes none from those that
// shine.
Vector3 LightSources::FromLamps(Vector3 place, Vector3 normal, float worthARay, float exposure,
                                Dice& dice) const {
    const Vector2 which = dice.Pair(), where = dice.Pair();
    Vector3 light;
    float next = which.x;  // the sum of chances until the next ray; evenly spaced, for less noise
    for (const Seen& one : SightsFrom(place).lamps) {
        const float chance = std::min(one.weight / worthARay, 1.f);
        next -= chance;
        if (next >= 0) continue;
        next += 1;
        const Vector3 found = FromLamp(lamps[one.source], place, normal, where);
        light += found * (engine::eye::BesideLamp(exposure * Highest(found)) / chance);
    }
    return light;
}

Vector3 LightSources::FromLamp(const Lamp& lamp, Vector3 place, Vector3 normal, Vector2 where) const {
    const Vector3 way = PointOn(lamp, where) - place;
    const Vector3 straight = way.Normalized();
    const float slant = Vector3::Dot(straight, normal);
    if (!(slant > 0) || !scene.IsFree(place, straight, way.Length(), Scene::Of::WhatKeepsLamplightOff))
        return {};
    return lamp.intensity * (ShareTo(lamp, straight) * slant / PI * Reach(lamp, way));
}

// --- The sun ---

Vector3 LightSources::FromSun(const Hit& hit, Vector3 normal, const std::optional<Origin>& origin,
                              Dice& dice) const {
    const Sky& sky = home.sky;
    const Vector2 disc = InDisc(dice.Pair()) * SUN_RADIUS;
    if (!sky.HasSun()) return {};
    const auto [right, up] = Across(sky.toSun);
    const Vector3 way = (sky.toSun + right * disc.x + up * disc.y).Normalized();
    const float slant = Vector3::Dot(way, normal);
    const Vector3 place = hit.place + hit.side * (Vector3::Dot(hit.side, way) < 0 ? -STEP_OFF : STEP_OFF);
    if (!(slant > 0) || !scene.IsFree(place, way, INFINITE)) return {};
    float share = 1;
    const Seen* opening = origin ? OpeningOn(SightsFrom(origin->place).spots, place, way) : nullptr;
    if (opening) {
        const Vector3 back = origin->place - hit.place;
        const float distance = back.LengthSquared();
        const float found = std::fabs(Vector3::Dot(back, hit.normal) * Vector3::Dot(back, origin->normal)) /
                            (PI * distance * distance);
        share = found / (found + SpotDensity(*opening) * slant);
    }
    return sky.sunlight * (GLASS * slant / PI * share);
}

// For each square metre across the sun's rays, how likely a place in this opening's light is chosen.
float LightSources::SpotDensity(const Seen& opening) const {
    return opening.weight / std::max(sunlitAreas[opening.source], 1e-4f);
}

// Where the sun shines on a floor, the floor lights up the room. Such a place is small and very bright, so
// rays that leave in any direction hardly find it; this looks for it from the sun.
Vector3 LightSources::FromSunSpots(Vector3 place, Vector3 normal, Dice& dice) const {
    const Vector2 which = dice.Pair(), where = dice.Pair();
    const auto [chosen, rarity] =
        Choose(SightsFrom(place).spots, which.x, [](const Seen& one) { return one.weight; });
    Hit spot;
    if (!chosen || !FindSunSpot(chosen->source, where, spot)) return {};
    const Vector3 way = spot.place + spot.side * STEP_OFF - place;
    const float distance = way.Length(), slant = Vector3::Dot(way, normal) / distance;
    const bool isThin = spot.surface->isThin;
    float facing = -Vector3::Dot(way, spot.normal) / distance;
    if (isThin) facing = std::fabs(facing);
    if (!(slant > 0) || !(facing > 0)) return {};
    if (!scene.IsFree(place, way / distance, distance * 0.999f - STEP_OFF)) return {};
    const float density = SpotDensity(*chosen);
    const float byChance = slant * facing / (PI * distance * distance);  // to be found by any ray from here
    const float across = density * std::max(Vector3::Dot(spot.normal, home.sky.toSun), 0.f);
    const Vector3 color =
        spot.surface->ColorAt(spot.texture) * ((1 - spot.surface->metallic) * (isThin ? 0.5f : 1));
    return Vector3::Scale(color, home.sky.sunlight) *
           (GLASS / PI * byChance / density * across / std::max(across + byChance, 1e-12f));
}

bool LightSources::FindSunSpot(uint32_t opening, Vector2 where, Hit& spot) const {
    constexpr float OUTSIDE = 40;
    const Opening& one = home.openings[opening];
    const Vector3 through = one.corner + one.across * where.x + one.up * where.y;
    return scene.Meet({through + home.sky.toSun * OUTSIDE, -home.sky.toSun}, Scene::Of::WhatKeepsLightOff,
                      spot) &&
           Vector3::Dot(through - spot.place, home.sky.toSun) > 0;
}

}  // namespace cloud::rendering
