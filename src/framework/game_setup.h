#pragma once

#include <optional>

#include "engine/game.h"

/// The game as its players start it; tools change the setup to play it without a display.
///
/// An edition is a folder editions/NAME/ whose files are laid over content/: scenes, views and
/// settings that make another game of the same parts. Its players' data has a folder of its own.
engine::Game::Setup GameSetup(const std::string& edition = {});

/// What is laid over content/ for an edition, each over the one before. An edition whose file
/// `builds-on` names another one has that one's files, too, but for those that it replaces.
std::vector<std::string> EditionFolders(const std::string& edition);

/// Ends this game, as closing its window does, for another edition to begin in its place.
void PlayNext(const std::string& edition);
/// The edition that is to begin when this game has ended.
const std::optional<std::string>& NextEdition();
