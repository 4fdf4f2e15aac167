#pragma once

#include <functional>
#include <string>

namespace Gameplay {

/// The screens that follow the player's death. Once in each night the player may get up on the
/// spot; otherwise, and after declining that, the game-over screen opens.
class PlayerDeath {
 public:
  /// A sentence that says how the player died.
  struct Message {
    std::string translationKey, defaultText;
  };

  /// Opens the first of these screens. `onGotUp` is called if the player gets up on the spot.
  void Show(const Message& message, bool isNight, std::function<void()> onGotUp);
  /// Lets the player be offered a revival at the place of death again. Call it whenever a night
  /// begins.
  void RenewOffer() { hasGotUp_ = false; }
  /// Gives the player full health, and enough food not to starve again at once.
  static void Revive();

 private:
  static void StopEnemies();

  bool hasGotUp_ = false;
};

}  // namespace Gameplay
