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
  std::string name;  // the game's name, for the window's title and the data folder
  std::string version;
  std::string scene;  // the scene to load before the first frame; empty for none
  int width = 1280, height = 720;
  /// If true, no window is shown, and the caller steps the time frame by frame.
  bool hidden = false;
  /// The folder for saved data; empty for the user's usual one.
  std::string dataFolder = {};
  /// Folders of resources, laid over the game's own content/.
  std::vector<std::string> content = {};
};

/// Opens the store of saved values and the window, and loads the first scene. Logs the reason and
/// returns false if the game can't run here or is running already.
bool Start(const Setup& setup);
/// Runs frames in real time until the game quits.
void Play();
/// Quits the game, destroys all objects, and closes the window and the store of saved values, which
/// is on disk when this returns.
void End();

}  // namespace engine::Game
