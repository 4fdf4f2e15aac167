// Functions through which the rest of the game uses the play screen and the pause menu without
// including their classes.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace States {

struct StartParameter;

/// Opens the play screen once the world's scene is loaded. `parameter` may be a
/// ShouldSaveParameter.
void BeginPlay(const std::shared_ptr<StartParameter>& parameter);

/// True while the play screen is on top, with no menu or popup over it.
bool IsPlaying();
/// True while a world is open, even if other screens cover it.
bool IsWorldOpen();
/// Whether screens such as the wardrobe must not open by themselves when play starts
/// (GameplayState::supressAllStartupWindows).
bool AreStartupWindowsSuppressed();
/// Closes all screens above the play screen.
void ReturnToPlay();

/// Opens the pause menu at the named panel, or at its default one. `blockCaused` is a block that
/// the player has run out of; the crafting panel shows its recipe.
void OpenMenu(const std::string& panel = {}, std::uint16_t blockCaused = 0);

/// Shows on the HUD the icon of a resource that the player has just picked up.
void OnResourceGathered(int resourceId);
/// Shows on the HUD the icon of a crafted item that the player has just picked up.
void OnCraftableGathered(int craftableId);

}  // namespace States
