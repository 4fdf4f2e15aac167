// The chatbot: answering the lines that players may type, and loading the rules. The counter
// "longest" must stay well below the 16 ms of a frame.
#include <benchmark/benchmark.h>

#include <ctime>
#include <fstream>
#include <random>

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

/// The processor time of this thread, which other programs on the machine don't disturb.
double Milliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

void AnswerLine(benchmark::State& state) {
  const auto chatbot = Load();
  std::vector<std::string> lines;
  std::ifstream in("tests/chatbot/lines.txt");
  for (std::string line; std::getline(in, line);)
    if (!line.empty() && line[0] != '#' && line[0] != '[') lines.push_back(line);
  std::size_t next = 0;
  double longest = 0;
  for (auto _ : state) {
    const double start = Milliseconds();
    benchmark::DoNotOptimize(chatbot->getOutput(lines[next++ % lines.size()]));
    longest = std::max(longest, Milliseconds() - start);
  }
  state.counters["longest, ms"] = longest;
}
BENCHMARK(AnswerLine)->Unit(benchmark::kMicrosecond);

void AnswerRandomText(benchmark::State& state) {
  const auto chatbot = Load();
  std::mt19937 random(7);
  double longest = 0;
  for (auto _ : state) {
    std::string line(ChatbotMobileWeb::LONGEST_LINE, ' ');
    for (char& c : line) c = " i you like a the *.b1"[random() % 21];
    const double start = Milliseconds();
    benchmark::DoNotOptimize(chatbot->getOutput(line));
    longest = std::max(longest, Milliseconds() - start);
  }
  state.counters["longest, ms"] = longest;
}
BENCHMARK(AnswerRandomText)->Unit(benchmark::kMicrosecond);

void LoadTheRules(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Load());
}
BENCHMARK(LoadTheRules)->Unit(benchmark::kMillisecond);
}  // namespace
