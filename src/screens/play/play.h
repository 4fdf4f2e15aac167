// What the rest of the game asks of the play screen and its menu, without knowing their classes.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace States {

struct StartParameter;

/// The world's scene is loaded: opens the play screen. May be given a ShouldSaveParameter.
void BeginPlay(const std::shared_ptr<StartParameter>& parameter);

/// The player plays: nothing lies over the world.
bool IsPlaying();
/// There is a world, perhaps below other screens.
bool IsWorldOpen();
/// Whether GameplayState::supressAllStartupWindows is set.
bool AreStartupWindowsSuppressed();
/// Closes what lies over the world.
void ReturnToPlay();

/// Opens the menu at the panel of that name, else at the menu's own choice. The block is what the
/// player was missing.
void OpenMenu(const std::string& panel = {}, std::uint16_t blockCaused = 0);

// Shows what the player picked up: a resource, or the thing that places a block.
void OnResourceGathered(int resourceId);
void OnCraftableGathered(int craftableId);

}  // namespace States
