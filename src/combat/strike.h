// Who is hit, and what that does to him: for all weapons, blasts and monsters.
//
//   if (auto hit = engine::Physics::Ray(muzzle, ahead, reach, {Layer::Everything,
//   Triggers::Ignored, &Owner()}))
//     Combat::Strike(*hit->object, damage, ahead);
//
//   for (Health* near : Combat::FindTargets(here, 2.5f, Combat::IsPlayer)) ...
#pragma once

#include <functional>
#include <optional>

#include "combat/health.h"
#include "engine/core/template.h"
#include "voxel/core/standing.h"

/// Role of creatures and machines that fight.
struct IFighting {
  virtual ~IFighting() = default;
  /// Against the player. Others fight for him.
  virtual bool IsEnemy() const { return true; }
  /// Only what blows up hurts it.
  virtual bool IsArmoured() const { return false; }
};

namespace Combat {

/// Which objects with hit points are meant.
using Victims = std::function<bool(const engine::Object&)>;
/// Fights against the player.
bool IsEnemy(const engine::Object& object);
/// Whom the player's toys can hurt: all but himself, people and tamed animals.
bool IsNoFriend(const engine::Object& object);
/// The player, or what he sits in.
bool IsPlayer(const engine::Object& object);
/// The whole of what carries him, such as the tank around his seat; none on his own feet.
const engine::Object* PlayersVehicle();

/// True while another screen, such as fishing or a cut-scene, lies over the play screen. The player
/// can't fight back then, so enemies neither hunt nor hurt him.
bool IsPlayerProtected();

/// Hurts whoever the object belongs to. The direction leads away from the attacker. An enemy's
/// death counts for quests. True if this was the death.
bool Strike(const engine::Object& object, float damage, engine::vec3 direction,
            float knockback = 1);

/// Blocks are between two places: no blow, shot or blast gets through.
bool IsLandBetween(engine::vec3 from, engine::vec3 to);
/// Somebody there would be in the player's picture, and no land hides him.
bool IsSeen(engine::vec3 feet);
/// A place that is drawn on natural ground, so many units away from another one, where somebody
/// can appear who has room there. None if the draw was no good: try again.
std::optional<engine::vec3> FindUnseenPlace(engine::vec3 around, float yaw, float distance,
                                            const Dunmarl::Standing::Body& room);
/// All that reach into the sphere, each once, but for those whom the land covers.
std::vector<Health*> FindTargets(engine::vec3 center, float radius, const Victims& victims);

/// A copy in the world's scene, so that it goes with the world.
engine::Object& Appear(const engine::Object& original, engine::vec3 place,
                       engine::quat rotation = engine::NoTurn);
inline engine::Object& Appear(const engine::Template& original, engine::vec3 place,
                              engine::quat rotation = engine::NoTurn) {
  return Appear(original.Prototype(), place, rotation);
}

}  // namespace Combat
