// What the rest of the game asks of the play screen and its menu, without knowing their classes.
#pragma once

#include <cstdint>
#include <string>

namespace States {

/// The player plays: nothing lies over the world.
bool IsPlaying();
/// There is a world, perhaps below other screens.
bool IsWorldOpen();
/// Closes what lies over the world.
void ReturnToPlay();

/// Opens the menu at the panel of that name, else at the menu's own choice. The block is what the
/// player was missing.
void OpenMenu(const std::string& panel = {}, std::uint16_t blockCaused = 0);

}  // namespace States
