#pragma once

#include <optional>

#include "engine/core/object.h"

class PlayerGraphic;

namespace Dunmarl {
class PlayerMovement;
}

/// The player, to everybody who deals with him. His object, the Owner(), has its middle in the
/// middle of his body and is turned to where he looks. Nobody outside of this folder places it.
///
///   if (const Player* player = Player::get()) mob.Flee(player->Feet());
class Player : public engine::Component {
 public:
  DESCRIBE(Player, engine::Component)

  /// None outside of a world.
  static Player* get();

  /// The ground that he stands on, or the end of his feet in the air.
  engine::vec3 Feet() const;
  /// Where his eyes are and where they look, in every view: aim from there, and at it.
  const engine::Object& Eyes() const;
  /// The seat, mount, ride or vehicle seat that carries the player; null on foot.
  engine::Object* Carrier() const;
  /// True only while driving. A bench, a horse or a swing is no vehicle.
  bool IsInVehicle() const;
  /// A thing that fills this space would stick in his body.
  bool StandsIn(const engine::Bounds& space) const;

  /// Puts him there, or where there is room above it. Whatever holds him lets him go.
  void SetDown(engine::vec3 place, std::optional<float> yaw = {});

  /// As a blow does, in units a second; his feet stop him. Nothing can push who is carried.
  void Push(engine::vec3 speed);

  Dunmarl::PlayerMovement& Movement() const;
  /// What is seen of him; none without a player.
  static PlayerGraphic* Figure();

  void OnCreated() override;

 private:
  mutable engine::Ref<PlayerGraphic> figure_;
  engine::Ref<engine::Object> eyes_;
};
