#pragma once

namespace States {

/// Marks the screen on which the player chooses a world. An edition has one such screen: the list,
/// the shop, or the automatic choice.
class WorldsScreen {
 public:
  virtual ~WorldsScreen() = default;
};

/// Opens the edition's WorldsScreen.
void OpenWorlds();

}  // namespace States
