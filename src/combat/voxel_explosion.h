// The explosions of grenades, shells, bombs and mines.
//
//   <Grenade> <explosion radius="4" maxDamage="3" baseDamage="1"/> </Grenade>
//
//   VoxelExplosion explosion;                  // a described field
//   explosion.ExplodeArea(position);              // hurts the player's enemies, and digs
//   explosion.ExplodeArea(position, Combat::IsPlayer);
#pragma once

#include "combat/strike.h"
#include "engine/bodies/colliders.h"

/// Options for which blocks an explosion destroys.
struct Digging {
  bool down = false;       // true: the explosion also destroys the layer of blocks below its centre
  bool allBlocks = false;  // true also destroys stone and water
};

/// An explosion's settings and effects. Walls give cover from it, and the blocks that it destroys
/// drop their items as if the player had dug them.
struct VoxelExplosion {
  float radius = 5;  // the range of the damage
  /// The damage at the centre, on top of baseDamage; it falls to 0 at the radius.
  float maxDamage = 3;
  float baseDamage = 0;  // the damage added everywhere within the explosion's radius
  float digs = 0.5f;     // how far the explosion destroys blocks, as a fraction of `radius`
  std::shared_ptr<engine::Template> effect;  // the particles; null uses the usual ones
  DESCRIBE(VoxelExplosion, void, radius, maxDamage, baseDamage, digs, effect)

  /// The damage at `distance` from the centre.
  float Damage(float distance) const;

  /// Damages the victims within the radius, destroys blocks, and plays the effects.
  void ExplodeArea(engine::vec3 position, const Combat::Victims& victims = Combat::IsEnemy,
                   Digging how = {}) const;
  /// Damages only the owner of `victim`, and destroys blocks within the full radius.
  void ExplodeAtCollider(const engine::Collider& victim, engine::vec3 position) const;
  /// Destroys the blocks in a box around `position`, without damage or effects. Returns false if
  /// the box isn't loaded, or holds nothing but indestructible blocks; air counts as destructible.
  static bool ExplodeTerrain(engine::vec3 position, float range, Digging how = {});
  /// False for stone and water, which only Digging::allBlocks destroys.
  static bool CanDestroyVoxel(std::uint16_t block);
  /// Plays the sound and the particles of the explosion.
  void PlayEffects(engine::vec3 position) const;

 private:
  void DealDamage(const engine::Object& victim, engine::vec3 position) const;
};
