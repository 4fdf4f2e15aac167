// For who writes rules: tools/talk/.
#include "chatbot/chat_bot_loader.h"
#include "engine/walkthrough/command.h"

namespace {
const engine::Command talkCommands[] = {
    {"say", "LINE: what people answer to it, and the path by which their rules were searched",
     [](const engine::Words& words) {
       ChatBotLoader& loader = ChatBotLoader::get();
       const auto chatbot = loader.CreateAndGetBot();
       while (loader.loadingPercentage() < 1) loader.LoadNextStep();
       std::string answer = chatbot->getOutput(words.Join(0, words.Count())).text;
       const auto& results = chatbot->myUser.Results;
       for (const std::string& path : results.front().NormalizedPaths)
         answer.append("\n  ").append(path);
       return answer;
     }},
};
}  // namespace
