#include "common/core/exception_report.h"
#include "engine/core/log.h"
#include "engine/game.h"
#include "framework/game_setup.h"

int main() {
  if (!engine::Game::Start(GameSetup())) return 1;
  int result = 0;
  try {
    engine::Game::Play();
  } catch (const std::exception& error) {
    engine::Log::Error(Common::Utils::ExceptionExtensions::ToLogString(error));
    result = 1;
  }
  engine::Game::End();  // saves the world, also after a fault
  return result;
}
