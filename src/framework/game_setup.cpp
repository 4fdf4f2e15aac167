#include "framework/game_setup.h"

#include "engine/core/loop.h"
#include "engine/device.h"

namespace {
std::optional<std::string> next;
}

engine::Game::Setup GameSetup(const std::string& edition) {
  engine::Game::Setup setup{.name = "Pebblewick", .version = "0.1", .scene = "Boot"};
  if (edition.empty()) return setup;
  setup.name += "-" + edition;
  setup.content.push_back(engine::Device::GameFolder() + "/editions/" + edition);
  return setup;
}

void PlayNext(const std::string& edition) {
  next = edition;
  engine::Loop::Quit();
}

const std::optional<std::string>& NextEdition() { return next; }
