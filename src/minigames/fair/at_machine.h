// The player at a machine of the fair: his eyes are before it, he reads and presses nothing but its
// use button and the way out.
//
//   AtMachine player_;                                   // a member of the machine
//   player_.Take(*eyes, [this] { Quit(); });             // false if something else has him
//   if (playing_ && !player_) Quit();                    // in each frame: he may be called away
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

  /// On his feet, and in nobody else's hands. Whoever takes a fee asks before that.
  static bool CanTake();
  bool Take(engine::Object& eyes, std::function<void()> onLeave);
  void LetGo();
  explicit operator bool() const;
  /// He played here and hasn't gone away since, so he needn't be asked again whether he pays.
  bool Stays() const;

 private:
  engine::Ref<engine::Object> eyes_;
  std::optional<engine::vec3> stood_;  // before he played
  States::Hidden hidden_;
  Common::Claim wayOut_;
};
