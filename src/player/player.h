#pragma once

#include <optional>

#include "engine/core/object.h"

class PlayerGraphic;

namespace Dunmarl {
class PlayerMovement;
}

/// The player, as other features see them. Owner() has its origin in the middle of the body and
/// faces where the player looks. Only code in this folder may move that object; others call
/// SetDown.
///
///   if (const Player* player = Player::get()) mob.Flee(player->Feet());
class Player : public engine::Component {
 public:
  DESCRIBE(Player, engine::Component)

  /// The player of the open world; null outside a world.
  static Player* get();

  /// The position of the soles of the player's feet.
  engine::vec3 Feet() const;
  /// The object at the player's eyes, facing the look direction in every camera mode. Aim from it,
  /// and at it.
  const engine::Object& Eyes() const;
  /// The seat, mount, ride or vehicle seat that carries the player; null on foot.
  engine::Object* Carrier() const;
  /// True only while driving. A bench, a horse or a swing is no vehicle.
  bool IsInVehicle() const;
  /// Whether a solid thing filling `space` would overlap the player's collider.
  bool StandsIn(const engine::Bounds& space) const;

  /// Teleports the player to `position`, or to the first free space above it, out of any seat,
  /// mount or vehicle.
  void SetDown(engine::vec3 position, std::optional<float> yaw = {});

  /// Knocks the player back with this velocity, in units a second. It has no effect while they are
  /// carried.
  void Push(engine::vec3 velocity);

  Dunmarl::PlayerMovement& Movement() const;
  /// The player's visible body; null without a player.
  static PlayerGraphic* Figure();

  void OnCreated() override;

 private:
  mutable engine::Ref<PlayerGraphic> figure_;
  engine::Ref<engine::Object> eyes_;
};
