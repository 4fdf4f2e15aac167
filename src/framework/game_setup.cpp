/*
 * Builds the engine's setup for the plain game or an edition, and remembers which edition should
 * start after this one closes.
 */
#include "framework/game_setup.h"

#include <fstream>

#include "engine/core/loop.h"
#include "engine/device.h"

namespace {
std::optional<std::string> next;
}

// Recurses through `builds-on` until an edition has no such file. If "b" builds on "a", the result
// is a's folder, then b's. The chain must not loop, or the recursion wouldn't end.
std::vector<std::string> EditionFolders(const std::string& edition) {
  if (edition.empty()) return {};
  const std::string folder = engine::Device::GameFolder() + "/editions/" + edition;
  std::string base;
  std::ifstream(folder + "/builds-on") >> base;
  std::vector<std::string> folders = EditionFolders(base);
  folders.push_back(folder);
  return folders;
}

engine::Game::Setup GameSetup(const std::string& edition) {
  engine::Game::Setup setup{.name = "Pebblewick", .version = "0.2", .scene = "Boot"};
  if (edition.empty()) return setup;
  setup.name += "-" + edition;
  setup.content = EditionFolders(edition);
  return setup;
}

void PlayNext(const std::string& edition) {
  next = edition;
  engine::Loop::Close();
  // If the game isn't quitting after all, the request is dropped, so that a later ordinary quit
  // doesn't start the edition.
  if (!engine::Loop::Quitting()) next.reset();
}

const std::optional<std::string>& NextEdition() { return next; }
