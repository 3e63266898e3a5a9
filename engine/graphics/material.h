// How a surface looks: a shader's name and the values of its properties.
#pragma once

#include <array>
#include <map>
#include <set>
#include <string_view>
#include <vector>

#include "engine/graphics/texture.h"

namespace engine {

enum class BlendMode { Opaque, Cutout, Fade, Transparent };

// Shaders by name: "Standard" and every name not listed here are lit surfaces; names that begin with "Unlit",
// "Sprites" or "UI" show their colour as it is; "Skybox/Panoramic" is a sky; "Dissolve" builds up with
// "_Fill".
//
// Properties of a lit surface:
//     "_Color"  "_MainTex"                            colour, times a texture
//     "_Glossiness"  "_SpecGlossMap"                  roughness: 0 a mirror, 1 matt
//     "_Metallic"                                     0 or 1, or between
//     "_BumpMap"  "_BumpScale"                        normal map and its strength
//     "_EmissionColor"  "_EmissionMap"                light of its own, while the keyword "_EMISSION" is on
//     "_Cutoff"                                       opacity below which a cut-out surface has a hole
//     "_SrcBlend"  "_DstBlend"  "_ZWrite"             what SetBlendMode() sets
// Of a sky: "_MainTex" with the way forward in its middle, "_Rotation" in degrees, counter-clockwise seen
// from above, and its brightness, "_Color" times "_Exposure".
class Material final : public Asset {
public:
    static constexpr std::string_view COLOR = "_Color", TEXTURE = "_MainTex";

    explicit Material(std::string shader = "Standard");

    const std::string& Shader() const { return shader; }
    void SetShader(std::string newShader);

    // What has never been set is white, 0 or nobody, or the shader's own value.
    Color GetColor(std::string_view property = COLOR) const;
    void SetColor(Color color, std::string_view property = COLOR);
    float GetNumber(std::string_view property) const;
    void SetNumber(float number, std::string_view property);
    Shared<Texture> GetTexture(std::string_view property = TEXTURE) const;
    void SetTexture(Shared<Texture> texture, std::string_view property = TEXTURE);

    // Of all its textures: how often they repeat over a unit of texture coordinates, and where they begin.
    Vector2 Tiling() const { return tiling; }
    void SetTiling(Vector2 times);
    Vector2 Offset() const { return offset; }
    void SetOffset(Vector2 start);

    bool HasKeyword(std::string_view keyword) const;
    void SetKeyword(std::string_view keyword, bool on);

    BlendMode GetBlendMode() const;
    void SetBlendMode(BlendMode mode);           // with its blend factors, keyword and draw order
    int DrawOrder() const { return drawOrder; }  // lower ones first; -1: the shader's own
    void SetDrawOrder(int order);
    bool IsDoubleSided() const { return doubleSided; }
    void SetDoubleSided(bool both);

    Shared<Material> Copy() const;
    // Same colour, main texture and shader.
    bool LooksLike(const Material& other) const;

private:
    void FreeContent() override;
    void Tell(CommandBuffer& changes, uint32_t parts) override;

    // Large homes have thousands of materials: their numbers have fixed places.
    using Numbers = std::array<float, 11>;
    static const Numbers USUAL_NUMBERS;

    std::string shader;
    Numbers numbers = USUAL_NUMBERS;
    std::map<std::string, Color, std::less<>> colors;
    std::map<std::string, Shared<Texture>, std::less<>> textures;
    std::set<std::string, std::less<>> keywords;
    Vector2 tiling{1, 1}, offset;
    int drawOrder = -1;
    bool doubleSided = false;
};

}  // namespace engine
