#pragma once

namespace States {

/// A role of the screen on which the player chooses a world. Each edition has one of its own.
class WorldsScreen {
 public:
  virtual ~WorldsScreen() = default;
};

/// Opens it, from wherever other worlds are offered.
void OpenWorlds();

}  // namespace States
