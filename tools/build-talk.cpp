// Builds the rules of all talks, AIMLGraph.txt, out of those that people write. Every build of the
// game does so when they have changed:
//
//   build/everyday/tools/build-talk tools/talk build/everyday/built-content/AIMLGraph.txt
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>

#include "chatbot/chat_bot_loader.h"
#include "chatbot/interpreter/aiml_loader.h"
#include "engine/core/resources.h"

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "Usage: build-talk FOLDER FILE\n";
    return 1;
  }
  const std::string target = arguments[2];
  engine::Resources::MountContent();
  std::string file = "Settings";
  try {
    Verbolt::Bot bot;
    bot.GlobalSettings.loadSettings(ChatBotLoader::GetSettingContent("Settings"));
    bot.Substitutions.loadSettings(ChatBotLoader::GetSettingContent("Substitutions"));
    Verbolt::AIMLLoader loader(bot);
    std::set<std::string> files;
    for (const auto& one : std::filesystem::directory_iterator(arguments[1]))
      files.insert(one.path().string());
    for (const std::string& one : files) loader.loadAIML(engine::Resources::ReadFile(file = one));
    std::ofstream out(target, std::ios::binary);
    loader.Save(out);
    if (!out.flush()) throw std::runtime_error(target + " can't be written");
    std::cout << loader.Count() << " rules\n";
  } catch (const std::exception& error) {
    std::cerr << file << ": " << error.what() << '\n';
    return 1;
  }
}
