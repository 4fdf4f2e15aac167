#pragma once

#include <optional>

#include "engine/game.h"

/// Returns the setup with which players start the game. Tools change it to run without a display.
///
/// An edition is a folder editions/NAME/ whose files are laid over content/: scenes, views and
/// settings that make another game of the same parts. Its players' data has a folder of its own.
engine::Game::Setup GameSetup(const std::string& edition = {});

/// The folders to mount over content/ for an edition, in order. If its file `builds-on` names
/// another edition, that one's folders come first.
std::vector<std::string> EditionFolders(const std::string& edition);

/// Closes the game as its window does, and has main() start another edition.
void PlayNext(const std::string& edition);
/// The edition that PlayNext asked for, if any.
const std::optional<std::string>& NextEdition();
