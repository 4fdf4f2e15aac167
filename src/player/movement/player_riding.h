#pragma once

#include "common/core/claims.h"
#include "engine/bodies/capsule_mover.h"

class Mountable;

namespace Dunmarl {

/// The player's ride on a creature. Meanwhile the player's capsule reaches from the creature's feet
/// to the rider's head, and the view is in first person.
class PlayerRiding {
 public:
  PlayerRiding() = default;
  explicit PlayerRiding(engine::Object& player);

  void Begin(Mountable& mount);
  /// Lets the creature go. The player stands on the ground beside it, or on it.
  void End();

  /// Returns the ridden creature. It is null without a ride, and when the creature was destroyed.
  Mountable* mount() const { return mount_; }
  /// The height of the player's capsule on foot.
  float heightOnFoot() const { return heightOnFoot_; }
  /// How much higher the middle of the capsule is than that of a player on foot.
  float MiddleAboveFoot() const { return (capsule_->height - heightOnFoot_) / 2; }

 private:
  void SetHeight(float height);

  engine::Ref<engine::Object> player_;
  engine::Ref<engine::CapsuleMover> capsule_;
  engine::Ref<Mountable> mount_;
  float heightOnFoot_ = 1.5f;
  Common::Claim firstPerson_;
};

}  // namespace Dunmarl
