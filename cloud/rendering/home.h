// The home that a picture is taken of: what the application's description tells, with the shop's models and
// materials in it. Lengths in metres, light in thousands of candela a square metre, colours as shares of
// light.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "cloud/rendering/order.h"
#include "cloud/rendering/shop.h"
#include "cloud/rendering/sky.h"
#include "cloud/rendering/surface.h"
#include "engine/math/matrix.h"
#include "engine/math/shapes.h"

namespace cloud::rendering {

struct Corner {
    Vector3 position, normal;  // without length when its triangles tell it
    Vector2 texture;
};

struct Triangle {
    std::array<uint32_t, 3> corners;
    uint32_t surface;
};

// A flat piece of a window, through which the sky shines in.
struct Opening {
    Vector3 corner, across, up;
    uint32_t surface;

    float Area() const { return Vector3::Cross(across, up).Length(); }
    Vector3 Middle() const { return corner + (across + up) * 0.5f; }
};

// Shines in all directions, from each of its places alike.
struct Lamp {
    std::vector<Vector3> places;
    Vector3 intensity;                  // thousands of candela, of all together
    float toSides = 1;                  // the share of it that a shade lets through
    float spread = 0.1f;                // metres; the wider, the less it burns what is close to it
    std::array<Vector3, 2> edges = {};  // from the same corner, of a triangle around each place
    bool isLeastLight = false;          // that eyes see by where no other is
};

struct Ray {
    Vector3 from, way;
};

struct View {
    engine::Matrix4 pose;
    float slope = 0.5f;  // half the picture's height at a distance of 1
    bool isPanorama = false;

    // Through a place in the picture, from 0 at the left and the top to 1.
    Ray RayThrough(float x, float y, float aspect) const;
};

struct Home {
    bool IsDay() const;
    // How much the picture looks like one, from 0 to 1. From outside, a low sun doesn't dazzle.
    float Evening() const { return isSeenFromOutside ? 0 : sky.Evening(); }

    std::vector<Corner> corners;
    // First those that keep light off, then what lamps consist of, which keeps off all but lamplight, then
    // glass and bulbs.
    std::vector<Triangle> triangles;
    size_t solidCount = 0, lampsEnd = 0;
    engine::Bounds size;  // without the ground around it
    std::vector<Surface> surfaces;
    std::vector<Opening> openings;
    std::vector<Lamp> lamps;
    Sky sky;
    View view;
    bool isSeenFromOutside = false;
    float exposure = 1;              // of the film; 1 suits most rooms
    std::vector<std::string> notes;  // what people should know, such as a product that is missing
};

// Throws a Refusal, or what the JSON library throws, when the description makes no sense. The picture's
// aspect is its width by its height.
Home ReadHome(const Json& description, Shop& shop, float aspect);

}  // namespace cloud::rendering
