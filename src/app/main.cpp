#include "engine/game.h"
#include "framework/game_setup.h"

int main() {
  if (!engine::Game::Start(GameSetup())) return 1;
  engine::Game::Play();
  engine::Game::End();
}
