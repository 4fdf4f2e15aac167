#include "player/inventory/voxel_sprite.h"

#include "voxel/core/engine.h"

std::shared_ptr<engine::Sprite> VoxelSprite::GetVoxelSprite(std::uint16_t blockId) {
  return GetVoxelSprite(Dunmarl::Engine::GetVoxelType(blockId));
}

std::shared_ptr<engine::Sprite> VoxelSprite::GetVoxelSprite(const Dunmarl::Voxel& voxel) {
  return voxel.voxelSprite;
}

void VoxelSprite::ClearAllSprites() {}
