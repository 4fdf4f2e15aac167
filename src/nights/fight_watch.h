#pragma once

namespace Gameplay {

/// Measures how long nothing has happened in a fight: the time since the hit points of the player,
/// of the player's vehicle or of any enemy last changed.
class FightWatch {
 public:
  /// Call it in every frame of the fight.
  void Update();
  void Restart() { quietSeconds_ = 0; }
  float quietSeconds() const { return quietSeconds_; }

 private:
  float hitPoints_ = 0;  // the sum over all fighters in the last frame
  float quietSeconds_ = 0;
};

}  // namespace Gameplay
