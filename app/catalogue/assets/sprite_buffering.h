// Keeps the pictures of project and render tiles.
#pragma once

#include "app/catalogue/assets/asset_buffering.h"
#include "engine/graphics/sprite.h"

namespace app {

// Tiles come and go with their panel and fetch their picture again, so a release takes every one of them.
class SpriteSlot : public AssetSlot<engine::Sprite> {
public:
    using AssetSlot::AssetSlot;
    bool IsUsed() const { return false; }
    engine::Shared<engine::Sprite> GetSprite() { return Take(); }
};

class SpriteBuffering : public Service<SpriteBuffering>, public AssetBuffering<SpriteSlot> {
public:
    void AddSprite(const std::string& spriteId, engine::Shared<engine::Sprite> sprite,
                   EntitySize objectSize) {
        Add(KeyOf(spriteId, objectSize), SpriteSlot(std::move(sprite)));
    }
    void RemoveSprite(const std::string& id, EntitySize size) { Remove(KeyOf(id, size)); }
    // Null when there is none.
    std::shared_ptr<SpriteSlot> GetSpriteFromBuffer(const std::string& id, EntitySize size) const {
        return FindSlot(KeyOf(id, size));
    }
};

}  // namespace app
