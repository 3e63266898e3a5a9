// The words in which the scene is told to the display: a command is its CODE and then its fields, as they lie
// here.
//
// Hosts in other languages are generated from this file, so it holds nothing but such structs. Things,
// materials, meshes and textures are named by numbers that are never used twice; 0 is nobody. Flags are 0
// or 1. A List is only valid until the host returns. Space is left-handed as everywhere in the engine,
// matrices are column by column.
#pragma once

#include <array>
#include <bit>

#include "engine/command_buffer.h"
#include "engine/math/color.h"
#include "engine/math/shapes.h"

namespace engine::draw {

template <class T>
struct List {
    uint32_t low = 0, high = 0, count = 0;  // address and number of elements

    List() = default;
    List(std::span<const T> array) : count(static_cast<uint32_t>(array.size())) {
        const auto address = static_cast<uint64_t>(reinterpret_cast<uintptr_t>(array.data()));
        low = static_cast<uint32_t>(address);
        high = static_cast<uint32_t>(address >> 32);
    }
    List(const std::vector<T>& array) : List(std::span<const T>(array)) {}
};

// The display forgets it. With `inUse`, others still name it and must now do without.
struct Remove {
    static constexpr uint32_t CODE = 1;
    uint32_t number, inUse;
};

// --- Textures. `linear` ones hold numbers, not colours. ---

// A PNG or JPEG file.
struct TextureFromFile {
    static constexpr uint32_t CODE = 10;
    uint32_t number, linear, repeats;
    List<uint8_t> file;
};

// Four bytes a pixel, from the lower left.
struct TextureFromPixels {
    static constexpr uint32_t CODE = 11;
    uint32_t number, linear, repeats, width, height;
    List<uint8_t> pixels;
};

// Blocks of a BlockFormat that the display said it can read, each level half the size of the one before.
struct TextureFromBlocks {
    static constexpr uint32_t CODE = 12;
    uint32_t number, linear, repeats, width, height, format, levels;
    List<uint8_t> blocks;
};

// --- Surfaces ---

enum class Look : uint32_t { Lit, Unlit, Sky, Dissolve };

struct Material {
    static constexpr uint32_t CODE = 20;
    uint32_t number;
    uint32_t look;   // a Look
    uint32_t blend;  // a BlendMode
    uint32_t writesDepth, doubleSided;
    int32_t order;  // -1: by blend mode; from 4000 on over everything in front of it
    Color color, emission;
    float roughness, metallic, bump, cutoff, fill;
    uint32_t colorMap, roughnessMap, normalMap, emissionMap;
    Vector2 tiling, offset;
    float rotation, exposure;  // of a sky
};

// What a mesh is made of; its parts follow, each with its own command.
struct Mesh {
    static constexpr uint32_t CODE = 30;
    uint32_t number;
    List<Vector3> vertices, normals;
    List<Vector2> uv;
    List<Color> colors;
    Vector3 lowest, highest;  // corners of the box around it
};

struct MeshPart {
    static constexpr uint32_t CODE = 31;
    uint32_t mesh;
    List<uint32_t> triangles;
};

// --- Things in the scene: a place, whether they are shown, and what they are ---

struct Place {
    static constexpr uint32_t CODE = 40;
    uint32_t number;
    Matrix4 pose;  // from the thing's space to the world
};

struct Show {
    static constexpr uint32_t CODE = 41;
    uint32_t number, shown, layer;
};

struct Surface {
    static constexpr uint32_t CODE = 50;
    uint32_t number, mesh;
    List<uint32_t> materials;  // one for each part
    uint32_t castsShadows;     // a ShadowCasting
    uint32_t receivesShadows;
};

struct Camera {
    static constexpr uint32_t CODE = 51;
    uint32_t number;
    Matrix4 projection;  // the camera looks along +z
    uint32_t orthographic;
    float near, far;
    uint32_t layers;  // a bit for each
    uint32_t showsSky;
    Color background;
    Rect viewport;  // shares of the picture, from its lower left
    int32_t order;
};

struct Light {
    static constexpr uint32_t CODE = 52;
    uint32_t number;
    uint32_t kind;  // a LightKind
    Color color;
    float intensity, range, angle;
    uint32_t castsShadows;
    Vector2 size;
};

// The box of a room, around the thing's place. Each command catches its light anew.
struct Probe {
    static constexpr uint32_t CODE = 53;
    uint32_t number;
    Vector3 size, middle;
};

struct Line {
    static constexpr uint32_t CODE = 54;
    uint32_t number;
    List<Vector3> points;
    float width;
    Color color;
    uint32_t closed;
};

struct Label {
    static constexpr uint32_t CODE = 55;
    uint32_t number;
    List<char> text;
    float size;
    Color color;
    uint32_t weight, onTop;
};

// Around all the surfaces it names, as if they were one.
struct Outline {
    static constexpr uint32_t CODE = 56;
    uint32_t number;
    List<uint32_t> surfaces;
    float width;
    Color color;
    uint32_t hiddenBy;  // layers
};

struct Environment {
    static constexpr uint32_t CODE = 60;
    uint32_t sky;  // a material; 0: a plain daylight sky
    float ambient;
    Color above, around, below;  // tints of the ambient light
    float reflections, exposure;
    uint32_t film;  // a Film
};

template <class Command>
void Put(CommandBuffer& buffer, const Command& command) {
    static_assert(sizeof(Command) % 4 == 0 && std::is_trivially_copyable_v<Command>);
    buffer.Put(Command::CODE);
    for (const uint32_t word : __builtin_bit_cast(std::array<uint32_t, sizeof(Command) / 4>, command))
        buffer.Put(word);
}

}  // namespace engine::draw
