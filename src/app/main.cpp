#include <unistd.h>

#include <csignal>
#include <cstring>
#include <iostream>
#include <vector>

#include "common/core/exception_report.h"
#include "engine/core/log.h"
#include "engine/game.h"
#include "framework/devtools/developer_mode.h"
#include "framework/game_setup.h"

int main(int count, char** arguments) {
  std::string edition;
  for (int i = 1; i < count; ++i) {
    std::string_view argument = arguments[i];
    if (argument == "--developer") {
      Common::Managers::DeveloperModeBehaviour::atStart = true;
    } else if (argument == "--edition" && i + 1 < count) {
      edition = arguments[++i];
    } else {
      std::cerr << "Usage: game [--edition NAME] [--developer]\n";
      return 2;
    }
  }
  std::signal(SIGPIPE, SIG_IGN);  // the game goes on if the reader of its log closes the pipe
  // Closing the terminal closes the game as its window does, since SDL handles SIGTERM that way.
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN)
    std::signal(SIGHUP, SIG_IGN);  // the game was started with nohup, so the signal stays ignored
  if (!engine::Game::Start(GameSetup(edition))) return 1;
  int result = 0;
  try {
    engine::Game::Play();
  } catch (const std::exception& error) {
    engine::Log::Error(Common::Utils::ExceptionExtensions::ToLogString(error));
    result = 1;
  }
  engine::Game::End();  // saves the world, even after an exception
  if (NextEdition()) {
    std::vector<const char*> next = {arguments[0], "--edition", NextEdition()->c_str()};
    if (Common::Managers::DeveloperModeBehaviour::atStart) next.push_back("--developer");
    next.push_back(nullptr);
    execv("/proc/self/exe", const_cast<char**>(next.data()));
    engine::Log::Error("The other game can't be started: ", std::strerror(errno));
    result = 1;
  }
  return result;
}
