// Holds the player at a fairground machine: it fixes the camera, and hides the HUD except for the
// use button and the return button.
//
//   AtMachine player_;                                   // a member of the machine
//   player_.Take(*eyes, [this] { Quit(); });             // false if the player isn't free
//   if (playing_ && !player_) Quit();                    // every frame: something else may take
// the player
#pragma once

#include <functional>
#include <optional>

#include "screens/play/gameplay_state_connector.h"

class AtMachine {
 public:
  AtMachine() = default;
  AtMachine(const AtMachine&) = delete;
  AtMachine& operator=(const AtMachine&) = delete;
  ~AtMachine() { LetGo(); }

  /// True if a machine can take the player now: the HUD exists, and no vehicle or other carrier
  /// holds the player. Check this before taking a fee.
  static bool CanTake();
  bool Take(engine::Object& eyes, std::function<void()> onLeave);
  void LetGo();
  explicit operator bool() const;
  /// True if the player has played at this machine and is still within half a unit of where that
  /// game was started. The fee then needs no new confirmation.
  bool HasStayedNearby() const;

 private:
  engine::Ref<engine::Object> eyes_;
  /// Where the player stood when last starting a game at this machine; none before the first game.
  std::optional<engine::vec3> playerPosition_;
  States::Hidden hidden_;
  Common::Claim returnButtonOffered_;
};
