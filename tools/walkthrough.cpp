// Plays the game or a single scene from a script, without a display.
//
//   build/everyday/tools/walkthrough script.walk
//   build/everyday/tools/walkthrough --scene Gallery --content tests/gallery < script.walk
//   echo 'show models/tree
//         picture tree.png' | build/everyday/tools/walkthrough --scene ""
//
// The line `help` lists the commands. `--edition NAME` plays that edition of the game. The game's
// data is stored in --data FOLDER, or in a temporary folder.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "engine/core/loop.h"
#include "engine/walkthrough/walkthrough.h"
#include "framework/game_setup.h"

int main(int count, char** words) {
  std::string edition, script = "-";
  for (int i = 1; i + 1 < count; ++i)
    if (std::string_view(words[i]) == "--edition") edition = words[i + 1];
  engine::Game::Setup setup = GameSetup(edition);
  setup.hidden = true;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    bool last = i + 1 == count;
    if (word == "--edition" && !last) {
      ++i;
    } else if (word == "--scene" && !last) {
      setup.scene = words[++i];
    } else if (word == "--content" && !last) {
      setup.content.push_back(words[++i]);
    } else if (word == "--data" && !last) {
      setup.dataFolder = words[++i];
    } else if (word.starts_with("--")) {
      std::cerr << "usage: walkthrough [--edition NAME] [--scene NAME] [--content FOLDER]\n"
                   "                   [--data FOLDER] [SCRIPT]\n";
      return 2;
    } else {
      script = word;
    }
  }

  std::string text;
  if (script != "-") {
    std::ifstream file(script);
    text.assign(std::istreambuf_iterator<char>(file), {});
    if (!file) {
      std::cerr << script << " can't be read\n";
      return 2;
    }
  }

  std::string ownFolder;
  if (setup.dataFolder.empty()) {
    char name[] = "/tmp/walkthrough-XXXXXX";
    if (!mkdtemp(name)) return 2;
    setup.dataFolder = ownFolder = name;
  }
  bool good = engine::Game::Start(setup);
  if (good) {
    if (script != "-") good = engine::Walk(text, script);
    // Standard input is run line by line, so that another program can read each answer before it
    // writes the next command.
    for (int line = 1;
         script == "-" && good && !engine::Loop::Quitting() && std::getline(std::cin, text); ++line)
      good = engine::Walk(text, "standard input, line " + std::to_string(line));
    engine::Game::End();
  }
  if (!ownFolder.empty()) std::filesystem::remove_all(ownFolder);
  return good ? 0 : 1;
}
