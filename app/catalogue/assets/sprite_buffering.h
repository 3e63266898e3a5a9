// Keeps pictures in memory until the next release. Nobody here puts any in, since tiles take theirs from the
// disk (`thumbnail.h`); code outside this repository may, as with events that nobody here raises: it stays.
#pragma once

#include "app/catalogue/assets/asset_buffering.h"
#include "engine/graphics/sprite.h"

namespace app {

// Who shows pictures comes and goes with a panel and fetches them again: a release takes every one of them.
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
    // Null when there is none.
    std::shared_ptr<SpriteSlot> GetSpriteFromBuffer(const std::string& id, EntitySize size) const {
        return FindSlot(KeyOf(id, size));
    }
};

}  // namespace app
