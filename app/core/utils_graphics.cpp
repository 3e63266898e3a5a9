#include <algorithm>

#include "app/core/utils.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/graphics/sprite.h"
#include "engine/physics/mesh_collider.h"

namespace app {

using engine::Bytes;
using engine::Material;
using engine::Shared;
using engine::Sprite;
using engine::Texture;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int SCREENSHOT_QUALITY = 85;

Bytes Encode(const Texture& texture, bool isJpeg, int quality) {
    return isJpeg ? texture.EncodeJpeg(quality) : texture.EncodePng();
}

}  // namespace

Bytes Utils::TakeScreenShot(int resWidth, int resHeight, bool isJpg) {
    engine::Camera* camera = engine::Camera::Main();
    if (!camera) return {};
    engine::Picture seen = camera->Capture(resWidth, resHeight);
    return Encode(*Texture::FromPixels(seen.width, seen.height, std::move(seen.pixels)), isJpg,
                  SCREENSHOT_QUALITY);
}

Shared<Sprite> Utils::ConvertTextureToSprite(Shared<Texture> texture2D) {
    return Shared<Sprite>::Make(std::move(texture2D));
}

Shared<Sprite> Utils::ConvertTextureToSprite(Shared<Texture> texture2D, int width, int height) {
    const engine::Rect area{0, 0, static_cast<float>(std::min(width, texture2D->Width())),
                            static_cast<float>(std::min(height, texture2D->Height()))};
    return Shared<Sprite>::Make(std::move(texture2D), area);
}

Bytes Utils::GetTextureBytes(const Shared<Texture>& texture, bool isJpeg) {
    return Encode(*texture, isJpeg, 100);
}

Shared<Texture> Utils::LoadImagesAndCompress(Bytes imageBytes) {
    const Shared<Texture> texture = Texture::FromPicture(std::move(imageBytes));
    return texture ? texture : Texture::FromColor(engine::Color::White());
}

std::vector<float> Utils::Vector2ArrayToFloatArray(std::span<const Vector2> vectorArray) {
    std::vector<float> numbers;
    numbers.reserve(vectorArray.size() * 2);
    for (const Vector2& one : vectorArray) numbers.insert(numbers.end(), {one.x, one.y});
    return numbers;
}

std::vector<float> Utils::Vector3ArrayToFloatArray(std::span<const Vector3> vectorArray) {
    std::vector<float> numbers;
    numbers.reserve(vectorArray.size() * 3);
    for (const Vector3& one : vectorArray) numbers.insert(numbers.end(), {one.x, one.y, one.z});
    return numbers;
}

std::string Utils::GetMaterialNameId(const Material& material) {
    const size_t suffix = material.name.find('(');  // a blank stands before it
    return suffix == std::string::npos || suffix < 2 ? material.name : material.name.substr(0, suffix - 1);
}

bool Utils::CompareMaterials(const Shared<Material>& originalMaterial,
                             const Shared<Material>& targetMaterial) {
    if (!originalMaterial || !targetMaterial || !originalMaterial->LooksLike(*targetMaterial)) return false;
    const std::string& name = originalMaterial->name;
    return targetMaterial->name == name || targetMaterial->name == name + " (Instance)";
}

void Utils::UpdateMeshColliderFromMesh(const Shared<engine::Mesh>& mesh, engine::MeshCollider& collider) {
    collider.SetMesh(mesh);
}

}  // namespace app
