// Compressed textures: how much room they take, and what ETC blocks hold where a GPU can't read them.
#pragma once

#include "engine/graphics/texture.h"

namespace engine {

// Bytes of all levels, each half the size of the one before.
size_t BlockBytes(int width, int height, BlockFormat format, int levels);

bool CanUnpack(BlockFormat format);  // the ETC formats
// The largest level, in rows as they lie in the blocks.
Bytes UnpackBlocks(int width, int height, BlockFormat format, const Bytes& blocks);

}  // namespace engine
