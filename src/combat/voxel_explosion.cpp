/*
 * Turns an explosion at a point into damage, knockback, missing blocks and effects. Both entry
 * points work in the same order: victims are struck while the blocks still stand, then a box of
 * cells is cleared, and last the sound and particles start. The terrain step is static and uses no
 * settings of the explosion, so it also works alone.
 */
#include "combat/voxel_explosion.h"

#include "engine/graphics/particles.h"
#include "framework/audio/mixers_manager.h"
#include "voxel/core/engine.h"

using engine::vec3;

// The damage falls with the square of the distance. With the default radius 5 and maxDamage 3, a
// victim at 2.5 takes 3 - 3 * 6.25 / 25 = 2.25 plus baseDamage. Beyond the radius the clamp leaves
// baseDamage alone, which matters for ExplodeAtCollider, as it doesn't check the range.
float VoxelExplosion::Damage(float distance) const {
  return baseDamage +
         std::max(maxDamage - maxDamage * distance * distance / (radius * radius), 0.f);
}

void VoxelExplosion::DealDamage(const engine::Object& victim, vec3 position) const {
  constexpr float Knockback = 2;
  // Points from the centre to the victim, so the knockback pushes him away from the explosion.
  const vec3 offset = victim.Position() - position;
  Combat::Strike(victim, Damage(glm::length(offset)), engine::Normalized(offset), Knockback);
}

/// Hurts the victims first and then destroys blocks, so that those blocks still give cover.
void VoxelExplosion::ExplodeArea(vec3 position, const Combat::Victims& victims, Digging how) const {
  for (const Health* health : Combat::FindTargets(position, radius, victims))
    DealDamage(health->Owner(), position);
  ExplodeTerrain(position, radius * digs, how);
  PlayEffects(position);
}

void VoxelExplosion::ExplodeAtCollider(const engine::Collider& victim, vec3 position) const {
  DealDamage(victim.Owner(), position);
  ExplodeTerrain(position, radius, {.down = true});
  PlayEffects(position);
}

bool VoxelExplosion::CanDestroyVoxel(std::uint16_t block) {
  const auto& ids = Dunmarl::Engine::usefulIDs;
  return block != ids.stoneBlockID && block != ids.waterBlockID;
}

bool VoxelExplosion::ExplodeTerrain(vec3 position, float range, Digging how) {
  using namespace Dunmarl;
  // A position on the ground is exactly between two cells. It is raised a little, so that it isn't
  // rounded down into the ground.
  const VoxelInfo middle =
      Engine::PositionToVoxelInfo(how.down ? position : position + 0.1f * engine::Up);
  if (!middle) return false;
  auto canDestroy = [&](const VoxelInfo& cell) {
    const std::uint16_t block = cell.GetVoxel();
    // Air passes before its voxel type is looked up.
    return block != NotLoaded && (block == 0 || !cell.GetVoxelType().editorOnly) &&
           (how.allBlocks || CanDestroyVoxel(block));
  };
  const int reach = engine::RoundToInt(range);
  bool reachedAny = false;
  // The upper bounds are exclusive: a reach of 2 covers x and z from -2 to 1 and y from 0 to 1,
  // and `down` adds y = -1. A range that rounds to 0 covers nothing and returns false.
  for (int y = how.down ? -1 : 0; y < reach; ++y)
    for (int x = -reach; x < reach; ++x)
      for (int z = -reach; z < reach; ++z) {
        const VoxelInfo cell(middle.index + Index(x, y, z), *middle.chunk);
        if (!cell || !canDestroy(cell)) continue;
        // Air needs no destroying, but still counts as reached.
        if (cell.GetVoxel() != 0) Voxel::DestroyBlock(cell);
        reachedAny = true;
      }
  return reachedAny;
}

void VoxelExplosion::PlayEffects(vec3 position) const {
  using namespace Gameplay::Audio;
  MixersManager::Play(GameSound::DIGGER_EXPLODE);
  const auto particleTemplate =
      effect ? effect : engine::Load<engine::Template>("effects/explosion");
  if (!particleTemplate) return;
  if (auto* particles =
          Combat::Spawn(*particleTemplate, position).GetInChildren<engine::ParticleSystem>())
    particles->PlayDetached();
}
