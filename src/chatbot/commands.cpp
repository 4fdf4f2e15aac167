// Test-script commands for trying the rules in tools/talk/, and the guard before them.
#include <filesystem>
#include <fstream>

#include "chatbot/chat_bot_loader.h"
#include "engine/walkthrough/command.h"

namespace {
ChatbotMobileWeb& LoadedChatbot() {
  ChatBotLoader& loader = ChatBotLoader::get();
  const auto chatbot = loader.CreateAndGetBot();
  while (loader.loadingPercentage() < 1) loader.LoadNextStep();
  return *chatbot;
}

/// Tells what share of the lines in each text file of the folder are answered with advice to tell a
/// grown-up. `shown` is "caught" or "missed" if these lines or the others are wanted, too.
std::string Judge(const std::string& folder, const std::string& shown) {
  ChatbotMobileWeb& chatbot = LoadedChatbot();
  std::ostringstream report;
  std::set<std::filesystem::path> files;
  for (const auto& one : std::filesystem::directory_iterator(folder))
    if (one.path().extension() == ".txt") files.insert(one.path());
  for (const auto& path : files) {
    int all = 0, caught = 0;
    std::string lines;
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
      if (line.empty() || line.starts_with('[')) continue;  // a heading
      chatbot.myUser.LoadDefaultPredicates();
      chatbot.BeginTalk();
      const bool isCaught = chatbot.getOutput(line).text.find("grown-up") != std::string::npos;
      ++all;
      caught += isCaught;
      if (shown == (isCaught ? "caught" : "missed")) lines += "\n  " + line;
    }
    report << "\n" << path.stem().string() << ": " << caught << " of " << all << lines;
  }
  return report.str();
}

const engine::Command talkCommands[] = {
    {"say", "LINE: what people answer to it, and the path by which their rules were searched",
     [](const engine::Words& words) {
       ChatbotMobileWeb& chatbot = LoadedChatbot();
       auto [answer, concern, isUnderstood] = chatbot.getOutput(words.Join(0, words.Count()));
       if (!concern.empty()) answer += "\n  safety check: " + concern;
       if (isUnderstood) answer += "\n  understood";
       for (const std::string& path : chatbot.myUser.Results.front().NormalizedPaths)
         answer.append("\n  ").append(path);
       return answer;
     }},
    {"judge",
     "FOLDER [caught|missed]: how many lines of its text files lead to a grown-up, and which do, "
     "or "
     "don't",
     [](const engine::Words& words) { return Judge(words[0], words.Or(1, "")); }},
};
}  // namespace
