#pragma once

#include "engine/game.h"

/// The game as its players start it; tools change the setup to play it without a display.
engine::Game::Setup GameSetup();
