// Fixtures that run the game's chatbot with its real rules, and read files of lines to type.
#pragma once

#include <fstream>
#include <set>

#include "chatbot/chat_bot_loader.h"
#include "engine/core/resources.h"
#include "tests/engine/fixture.h"
#include "tests/folder.h"

struct Line {
  std::string group;  // the heading in brackets above the line
  std::string text;
};

inline std::vector<Line> Lines(const std::string& file) {
  std::vector<Line> lines;
  std::ifstream in(TestFolder + "/chatbot/" + file + ".txt");
  std::string group;
  for (std::string line; std::getline(in, line);)
    if (line.starts_with('['))
      group = line.substr(1, line.size() - 2);
    else if (!line.empty() && !line.starts_with('#'))
      lines.push_back({group, line});
  return lines;
}

struct TalkTest : EngineTest {
  TalkTest() {
    engine::Resources::MountContent();
    Load();
  }
  void Load() {
    ChatBotLoader loader;
    chatbot = loader.CreateAndGetBot();
    while (loader.loadingPercentage() < 1) loader.LoadNextStep();
  }
  /// Begins a talk in which the villager knows nothing about the player.
  void Begin() {
    chatbot->ClearBrain();
    for (const auto& [name, value] : {std::pair{"hour", "morning"}, {"weather", "blue and clear"}})
      chatbot->myUser.Predicates.addSetting(name, value);
  }
  /// The answers that are given when no rule matches a line.
  std::set<std::string> Excuses() {
    std::set<std::string> excuses;
    for (int i = 0; i < 100; ++i) {
      Begin();
      excuses.insert(Say("xyzzy plugh"));
    }
    return excuses;
  }
  std::string Say(const std::string& line) { return chatbot->getOutput(line).text; }

  std::shared_ptr<ChatbotMobileWeb> chatbot;
};
