#include "framework/game_setup.h"

engine::Game::Setup GameSetup() {
  return {.name = "Pebblewick", .version = "0.1", .scene = "Boot"};
}
