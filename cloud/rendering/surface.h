// What things are made of, and how the catalogue's materials look.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "cloud/rendering/shop.h"
#include "cloud/rendering/texture.h"

namespace cloud::rendering {

using engine::Vector2;
using engine::Vector3;

struct Surface {
    Vector3 color{0.8f, 0.8f, 0.8f};
    float roughness = 0.8f, metallic = 0;
    float relief = 0;  // how deep the normals' texture is
    Vector2 tiling{1, 1};
    std::shared_ptr<const Texture> texture, normals;
    Vector3 glow;                          // of lamps that are on
    bool isGlass = false;                  // seen through
    Vector3 outwards;                      // of a window's glass: from its room to outdoors
    bool isThin = false;                   // curtains: half of the light comes through
    bool isBulb = false, isShade = false;  // of a lamp
    bool isAroundLight = false;            // of a lamp that is on, whose light starts inside

    Vector3 ColorAt(Vector2 place) const {
        return texture ? Vector3::Scale(color, texture->At(place * tiling)) : color;
    }
    bool KeepsLightOff() const { return !isGlass && !isBulb && !isShade; }
};

bool HasWord(const Shop::Json& record, std::initializer_list<const char*> words);  // among its filters

// Makes surfaces of the catalogue's materials.
class Finisher {
public:
    explicit Finisher(Shop& shop) : shop(shop) {}

    // By the id of a material or of a paint's colour; white for an unknown or damaged one. Smooth paint shows
    // neither relief nor pattern.
    Surface Make(const std::string& id, bool isSmooth);

private:
    std::shared_ptr<const Texture> TextureOf(const Shop::Json& material, const char* use, Texture::Kind kind);
    void AddGrain(Surface& surface, const Shop::Json& material) const;

    Shop& shop;
};

}  // namespace cloud::rendering
