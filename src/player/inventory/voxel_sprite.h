#pragma once

#include <cstdint>
#include <memory>

#include "engine/graphics/sprite.h"

namespace Dunmarl {
class Voxel;
}

/// The icons of blocks, cut out of the sheet that their faces are drawn from. Each is made when it
/// is first asked for.
class VoxelSprite {
 public:
  /// None without a block type, or without a sheet.
  static std::shared_ptr<engine::Sprite> GetVoxelSprite(std::uint16_t blockId);
  static std::shared_ptr<engine::Sprite> GetVoxelSprite(const Dunmarl::Voxel& voxel);
  /// For when the world's sheet was replaced.
  static void ClearAllSprites();
};
