#pragma once

namespace Gameplay {

/// Measures how long nothing has happened in a fight: the time since the hit points of the player,
/// of the player's vehicle or of any enemy last changed.
class FightWatch {
 public:
  /// Adds this frame to quietSeconds(), or resets that if the fighters' hit points have changed.
  /// Call it in every frame of the fight.
  void Update();
  void Restart() { quietSeconds_ = 0; }
  float quietSeconds() const { return quietSeconds_; }

 private:
  float hitPoints_ = 0;  // the sum of all fighters' hit points in the last frame
  float quietSeconds_ = 0;
};

}  // namespace Gameplay
