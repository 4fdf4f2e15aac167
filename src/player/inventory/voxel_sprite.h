#pragma once

#include <cstdint>
#include <memory>

#include "engine/graphics/sprite.h"

namespace Dunmarl {
class Voxel;
}

/// Block icons, rendered on first use from the world's tileset: a cube for most blocks, a flat tile
/// for plants, and a double-height one for doors. They share one texture, so that long lists draw
/// quickly.
class VoxelSprite {
 public:
  /// The block's custom icon, or else a rendered one. Returns null outside a world, or if the block
  /// has neither an icon nor a tile.
  static std::shared_ptr<engine::Sprite> GetVoxelSprite(std::uint16_t blockId);
  static std::shared_ptr<engine::Sprite> GetVoxelSprite(const Dunmarl::Voxel& voxel);
  /// The lower left corner of one of the block's tiles, in pixels of the tileset; (0, 0) if it has
  /// no such tile.
  static engine::vec2 GetVoxelUVsOffset(const Dunmarl::Voxel& voxel, std::size_t arrayIndex);
  /// Drops the cached icons. Call it when the tileset changes.
  static void ClearAllSprites();
};
