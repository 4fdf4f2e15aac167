// What it costs to answer a line: all that somebody may type, one after the other. A frame has
// 16 ms. Beside it, the most that any of them takes, and what the game needs to load the rules.
#include <benchmark/benchmark.h>

#include <chrono>
#include <fstream>

#include "chatbot/chat_bot_loader.h"
#include "engine/core/resources.h"

namespace {
std::shared_ptr<ChatbotMobileWeb> Load() {
  engine::Resources::MountContent();
  ChatBotLoader loader;
  auto chatbot = loader.CreateAndGetBot();
  while (loader.loadingPercentage() < 1) loader.LoadNextStep();
  return chatbot;
}

void AnswerALine(benchmark::State& state) {
  const auto chatbot = Load();
  std::vector<std::string> lines;
  std::ifstream in("tests/chatbot/lines.txt");
  for (std::string line; std::getline(in, line);)
    if (!line.empty() && line[0] != '#' && line[0] != '[') lines.push_back(line);
  std::size_t next = 0;
  double longest = 0;
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    benchmark::DoNotOptimize(chatbot->getOutput(lines[next++ % lines.size()]));
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    longest = std::max(longest, took.count());
  }
  state.counters["longest, ms"] = longest;
}
BENCHMARK(AnswerALine)->Unit(benchmark::kMicrosecond);

void LoadTheRules(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Load());
}
BENCHMARK(LoadTheRules)->Unit(benchmark::kMillisecond);
}  // namespace
