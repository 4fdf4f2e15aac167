// Starts a game on this engine and keeps it going.
//
//   if (!Game::Start({.name = "blocks", .version = "1.0", .scene = "Boot"})) return 1;
//   Game::Play();
//   Game::End();
#pragma once

#include <string>
#include <vector>

namespace engine::Game {

struct Setup {
  std::string name;  // of the window, and of the data folder
  std::string version;
  std::string scene;  // the first one, loaded before the first frame; empty for none
  int width = 1280, height = 720;
  /// No window is shown, and time is stepped by whoever runs the frames.
  bool hidden = false;
  /// In place of the user's; empty for the usual one.
  std::string dataFolder = {};
  /// Folders of resources, laid over the game's own content/.
  std::vector<std::string> content = {};
};

/// False, after a message, if the game can't run here or is running already.
bool Start(const Setup& setup);
/// Frame after frame in real time, until the game quits.
void Play();
/// Closes everything; what the game remembers is on disk when it returns.
void End();

}  // namespace engine::Game
