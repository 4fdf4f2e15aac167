// A test-script command for trying the rules in tools/talk/.
#include "chatbot/chat_bot_loader.h"
#include "engine/walkthrough/command.h"

namespace {
const engine::Command talkCommands[] = {
    {"say", "LINE: what people answer to it, and the path by which their rules were searched",
     [](const engine::Words& words) {
       ChatBotLoader& loader = ChatBotLoader::get();
       const auto chatbot = loader.CreateAndGetBot();
       while (loader.loadingPercentage() < 1) loader.LoadNextStep();
       auto [answer, concern, isUnderstood] = chatbot->getOutput(words.Join(0, words.Count()));
       if (!concern.empty()) answer += "\n  safety check: " + concern;
       if (isUnderstood) answer += "\n  understood";
       for (const std::string& path : chatbot->myUser.Results.front().NormalizedPaths)
         answer.append("\n  ").append(path);
       return answer;
     }},
};
}  // namespace
