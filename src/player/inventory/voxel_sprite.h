#pragma once

#include <cstdint>
#include <memory>

#include "engine/graphics/sprite.h"

namespace Dunmarl {
class Voxel;
}

/// The icons of blocks, made of the tiles that the world is drawn with: a cube as it stands there,
/// a plant as its tile, and a door twice as high as wide. Each is made when it is first asked for.
/// They share one texture, so that a list of hundreds is drawn quickly.
class VoxelSprite {
 public:
  /// The type's own icon if it has one. None without a tile, or without a world.
  static std::shared_ptr<engine::Sprite> GetVoxelSprite(std::uint16_t blockId);
  static std::shared_ptr<engine::Sprite> GetVoxelSprite(const Dunmarl::Voxel& voxel);
  /// Lower left corner of one of the type's tiles, in pixels of the world's sheet; 0, 0 if there is
  /// none.
  static engine::vec2 GetVoxelUVsOffset(const Dunmarl::Voxel& voxel, std::size_t arrayIndex);
  /// Makes all of them anew: the tiles have changed.
  static void ClearAllSprites();
};
