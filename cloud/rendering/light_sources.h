// Light that reaches a place straight: from the sky through windows, from the sun, from lamps, and from the
// patches of sunlight in a room. Rays aimed at these find in one step what chance would take hundreds for.
#pragma once

#include <optional>

#include "cloud/rendering/dice.h"
#include "cloud/rendering/scene.h"

namespace cloud::rendering {

class LightSources {
public:
    // A dull surface that threw the path on.
    struct Origin {
        Vector3 place, normal;
    };

    LightSources(const Home& home, const Scene& scene, int threads);

    // All answer how bright a dull, white surface becomes.
    Vector3 FromSky(Vector3 place, Vector3 normal, Dice& dice) const;
    // A lamp whose light is as bright as `worthARay` is tried each time, a fainter one as much less often.
    // The exposure tells what eyes make of a wall beside a lamp; none where they don't see it.
    Vector3 FromLamps(Vector3 place, Vector3 normal, float worthARay, float exposure, Dice& dice) const;
    Vector3 FromSunSpots(Vector3 place, Vector3 normal, Dice& dice) const;
    // Less what FromSunSpots() has found at the path's origin already.
    Vector3 FromSun(const Hit& hit, Vector3 normal, const std::optional<Origin>& origin, Dice& dice) const;

    // Whether FromSky() looks there, so that a ray from the place that gets out must not count again.
    bool IsWindow(Vector3 place, Vector3 way) const {
        return OpeningOn(SightsFrom(place).openings, place, way);
    }

private:
    struct Seen {
        uint32_t source;
        float weight;  // the share that can be seen from there; of lamps: their light; of spots: their chance
    };
    // From somewhere in a cube of the home.
    struct Sights {
        std::vector<Seen> openings, spots, lamps;
    };

    float LackingLight(const Lamp& lamp) const;
    float MissingDaylight(Vector3 place) const;
    float TakenAround(Vector3 place) const;
    void LookAround(size_t cube);
    Vector3 CubeCorner(size_t cube) const;
    size_t CubeAt(Vector3 place) const;
    const Sights& SightsFrom(Vector3 place) const { return cubes[CubeAt(place)]; }
    Vector3 FromLamp(const Lamp& lamp, Vector3 place, Vector3 normal, Vector2 where) const;
    const Seen* OpeningOn(const std::vector<Seen>& openings, Vector3 place, Vector3 way) const;
    bool FindSunSpot(uint32_t opening, Vector2 where, Hit& spot) const;
    float SpotDensity(const Seen& opening) const;

    const Home& home;
    const Scene& scene;
    Vector3 lowest;
    float side = 1;
    int counts[3] = {1, 1, 1};
    std::vector<Sights> cubes;
    std::vector<Lamp> lamps;
    std::vector<float> sunlitAreas;  // of each opening, as the sun sees it
};

}  // namespace cloud::rendering
