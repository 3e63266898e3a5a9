// Keeps textures, by id and the size class of what wears them.
#pragma once

#include "app/catalogue/assets/asset_buffering.h"
#include "engine/graphics/texture.h"

namespace app {

class TextureSlot : public AssetSlot<engine::Texture> {
public:
    using AssetSlot::AssetSlot;
    engine::Shared<engine::Texture> GetTexture2D() { return Take(); }
};

class TextureBuffering : public Service<TextureBuffering>, public AssetBuffering<TextureSlot> {
public:
    void AddTexture(const std::string& textureId, engine::Shared<engine::Texture> texture2D,
                    EntitySize objectSize) {
        Add(KeyOf(textureId, objectSize), TextureSlot(std::move(texture2D)));
    }
    // Null when there is none. Asking doesn't mark it as used; taking the texture does.
    std::shared_ptr<TextureSlot> GetTexture2dFromBuffer(const std::string& id, EntitySize size) const {
        return FindSlot(KeyOf(id, size));
    }
    bool ExistTextureInBuffer(const std::string& id, EntitySize size) const {
        return GetTexture2dFromBuffer(id, size) != nullptr;
    }
};

}  // namespace app
