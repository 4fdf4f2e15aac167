// Target tests, line of sight and dealing damage, shared by all weapons, explosions and enemies.
//
//   if (auto hit = engine::Physics::Ray(muzzle, direction, range, filter))
//     Combat::Strike(*hit->object, damage, direction);
//
//   for (Health* near : Combat::FindTargets(here, 2.5f, Combat::IsPlayer)) ...
#pragma once

#include <functional>
#include <optional>

#include "combat/health.h"
#include "engine/core/template.h"
#include "voxel/core/standing.h"

/// The interface of mobs that fight, for or against the player.
struct IFighting {
  virtual ~IFighting() = default;
  /// True if the mob fights against the player, false if it is his ally.
  virtual bool IsEnemy() const { return true; }
  /// True if neither the machine guns of vehicles nor digging can damage the mob.
  virtual bool IsArmoured() const { return false; }
};

namespace Combat {

/// A filter that selects the objects which an attack may damage.
using Victims = std::function<bool(const engine::Object&)>;
/// True if the object is, or is a part of, a mob that fights against the player.
bool IsEnemy(const engine::Object& object);
/// True if the player's weapons may damage the object. They spare the player, his vehicle, tamed
/// mobs, and people who aren't enemies.
bool IsNotFriendly(const engine::Object& object);
/// True if the object is a part of the player, or of the vehicle that he is in.
bool IsPlayer(const engine::Object& object);
/// The root object of the vehicle that the player is in; null if he is in none.
const engine::Object* PlayersVehicle();

/// True while another screen, such as fishing or a cut-scene, lies over the play screen. The player
/// can't fight back then, so enemies neither hunt nor hurt him.
bool IsPlayerProtected();

/// Damages the Health of the object or of its parents, and returns true if this hit killed it. A
/// killed enemy is reported to the quests. `direction` points away from the attacker.
bool Strike(const engine::Object& object, float damage, engine::vec3 direction,
            float knockback = 1);

/// True if terrain or a door blocks the straight line between two points.
bool IsLandBetween(engine::vec3 from, engine::vec3 to);
/// True if a mob at `feet` would be on the screen and not hidden by terrain.
bool IsSeen(engine::vec3 feet);
/// A spawn position on natural ground that lies `distance` from `around` in the direction `yaw`
/// (degrees). Returns none if there is no such ground, the player can see it, or a body of the size
/// `room` doesn't fit.
std::optional<engine::vec3> FindUnseenPosition(engine::vec3 around, float yaw, float distance,
                                               const Dunmarl::Standing::Body& room);
/// The Health of every victim that overlaps the sphere and isn't hidden from its centre by terrain.
/// Each is listed once.
std::vector<Health*> FindTargets(engine::vec3 center, float radius, const Victims& victims);

/// Instantiates `original` in the world's scene, so that it is destroyed when the world is left.
engine::Object& Spawn(const engine::Object& original, engine::vec3 position,
                      engine::quat rotation = engine::NoTurn);
inline engine::Object& Spawn(const engine::Template& original, engine::vec3 position,
                             engine::quat rotation = engine::NoTurn) {
  return Spawn(original.Prototype(), position, rotation);
}

}  // namespace Combat
