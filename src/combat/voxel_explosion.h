// Everything that blows up.
//
//   <Grenade> <explosion radius="4" maxDamage="3" baseDamage="1"/> </Grenade>
//
//   VoxelExplosion explosion;                  // a described field
//   explosion.ExplodeArea(place);              // hurts the player's enemies, and digs
//   explosion.ExplodeArea(place, Combat::IsPlayer);
#pragma once

#include "combat/strike.h"
#include "engine/bodies/colliders.h"

/// Which cells a blast takes.
struct Digging {
  bool down = false;       // one layer below the place, too
  bool allBlocks = false;  // stone and water as well
};

/// What a blast does. Whoever stands behind a wall isn't hurt, and what is dug falls out as if the
/// player had done it. Each chunk is drawn anew once, however many cells go.
struct VoxelExplosion {
  float radius = 5;                          // units that it reaches
  float maxDamage = 3;                       // in the middle, falling to 0 at the radius
  float baseDamage = 0;                      // besides that, anywhere within reach
  float digs = 0.5f;                         // the part of the radius where cells go; 0: none
  std::shared_ptr<engine::Template> effect;  // particles in place of the usual ones
  DESCRIBE(VoxelExplosion, void, radius, maxDamage, baseDamage, digs, effect)

  /// At a distance from the middle.
  float Damage(float distance) const;

  /// Digs, too.
  void ExplodeArea(engine::vec3 place, const Combat::Victims& victims = Combat::IsEnemy,
                   Digging how = {}) const;
  /// Hurts that one alone, and digs within the full radius.
  void ExplodeAtCollider(const engine::Collider& victim, engine::vec3 place) const;
  /// Digs, without hurting anybody. False if nothing there can be dug.
  static bool ExplodeTerrain(engine::vec3 place, float range, Digging how = {});
  /// False for stone and water, which only Digging::allBlocks destroys.
  static bool CanDestroyVoxel(std::uint16_t block);
  /// Plays the sound and the particles of the explosion.
  void PlayEffects(engine::vec3 place) const;

 private:
  void DealDamage(const engine::Object& victim, engine::vec3 place) const;
};
