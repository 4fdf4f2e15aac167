#include <iostream>

#include "common/core/exception_report.h"
#include "engine/core/log.h"
#include "engine/game.h"
#include "framework/devtools/developer_mode.h"
#include "framework/game_setup.h"

int main(int count, char** arguments) {
  for (int i = 1; i < count; ++i) {
    if (std::string_view(arguments[i]) != "--developer") {
      std::cerr << "Usage: game [--developer]\n";
      return 2;
    }
    Common::Managers::DeveloperModeBehaviour::atStart = true;
  }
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
