// Conditions that must hold at any moment of play, whatever the player does. `fumble` runs all
// checks while it presses anything, and the command `check` runs them once:
//
//   const engine::Check floats([]() -> std::string {
//     return ship->IsUnderWater() ? "the ship is under water" : "";
//   });
#pragma once

#include <functional>
#include <string>

namespace engine {

/// A check registers itself when it is constructed, so define it as a global in a .cpp file.
struct Check {
  /// Returns what is wrong and where, or nothing.
  using Run = std::function<std::string()>;
  explicit Check(Run run);
};

}  // namespace engine
