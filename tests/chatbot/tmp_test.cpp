/*
 * Says the lines of /tmp/say.txt to the chatbot and prints its answers; "--" begins a new talk.
 */
#include "tests/chatbot/talk.h"
TEST_F(TalkTest, Tmp) {
  std::ifstream in("/tmp/say.txt");
  for (std::string line; std::getline(in, line);) {
    if (line == "--") { Begin(); std::cerr << "--\n"; continue; }
    auto answer = chatbot->getOutput(line);
    std::cerr << "> " << line << "\n     " << (answer.caught ? "[caught] " : "") << answer.text << "\n";
  }
}
