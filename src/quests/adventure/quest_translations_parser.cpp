#include "quests/adventure/quest_translations_parser.h"

#include <charconv>
#include <sstream>

#include "common/core/collections.h"
#include "engine/core/log.h"
#include "quests/adventure/adventure_words.h"

namespace QuestSystems::Adventure {

using Step = QuestTranslationsParser::Step;

namespace {
constexpr int LongestGap = 200;  // lines that may be missing
constexpr int ChatLines = 10;
constexpr const char* EverybodysChat = "deafultAfterDone";

const char* ChooseState(EQuestState state) {
  using enum EQuestState;
  switch (state) {
    case started:
    case notDone:
      return "not_done";
    case partiallyDone:
      return "done_partially";
    case done:
      return "done";
    case afterDone:
      return "afterDone";
    default:
      return "start";
  }
}

std::string Words(const std::string& script, EQuestState state, int line, const char* more = "") {
  return AdventureWords::Get(
      engine::Join("scene.", script, ".", ChooseState(state), ".line.", line) + more);
}

Step ParseOptionsLine(const std::string& text, std::vector<std::string>& options) {
  options.clear();
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);)
    if (!line.empty()) options.push_back(line);
  const bool isChoice = options.size() > 1;
  if (isChoice && options[1].find("{x}") != std::string::npos) options.resize(1);
  return isChoice ? Step::GoesOn : Step::Finishes;
}

/// Whoever has words of his own for it remembers what the player did for him.
const std::string& ChatterOf(const QuestDataItem& quest) {
  static const std::string everybody = EverybodysChat;
  for (int line = 0; line < ChatLines; ++line)
    if (!Words(quest.questName, EQuestState::afterDone, line).empty()) return quest.questName;
  return everybody;
}

Step Chat(const QuestDataItem& quest, AdventureScreenData& screen) {
  const std::string& script = ChatterOf(quest);
  std::vector<std::string> lines, answers;
  for (int line = 0; line < ChatLines; ++line) {
    if (auto words = Words(script, quest.questState, line); !words.empty()) lines.push_back(words);
    if (auto words = Words(EverybodysChat, quest.questState, line, ".player"); !words.empty())
      answers.push_back(words);
  }
  if (lines.empty()) return Step::NothingToSay;
  screen.mainText = GetRandomItem(lines);
  return ParseOptionsLine(GetRandomItem(answers), screen.options);
}
}  // namespace

Step QuestTranslationsParser::GetDialogUntil(QuestDataItem& quest, AdventureScreenData& screen) {
  screen = {};
  if (quest.questState == EQuestState::afterDone) return Chat(quest, screen);
  const std::string afterAnswer = ".if." + std::to_string(quest.lastChoosedOption);
  for (int line = quest.currentLine; line < quest.currentLine + LongestGap; ++line) {
    auto words = [&](const char* more) {
      return Words(quest.questName, quest.questState, line, more);
    };
    Step step = Step::GoesOn;
    screen.mainText = words("");
    if (screen.mainText.empty()) screen.mainText = words(afterAnswer.c_str());
    if (screen.mainText.empty()) {
      const std::string answers = words(".player");
      if (answers.empty()) continue;
      step = ParseOptionsLine(answers, screen.options);
    }
    quest.currentLine = line + 1;
    return step;
  }
  return Step::NothingToSay;
}

std::vector<std::string> QuestTranslationsParser::TakeMarkers(std::string& text) {
  std::vector<std::string> markers;
  // A brace at the very beginning belongs to the words.
  for (auto open = text.find('{', 1); open != text.npos; open = text.find('{', open)) {
    const auto close = text.find('}', open);
    if (close == text.npos) break;
    markers.push_back(text.substr(open + 1, close - open - 1));
    text.erase(open, close + 1 - open);
  }
  return markers;
}

int QuestTranslationsParser::CheckForItemMarker(const std::vector<std::string>& markers) {
  for (const std::string& marker : markers) {
    int item = 0;
    const char* end = marker.data() + marker.size();
    if (auto read = std::from_chars(marker.data(), end, item);
        read.ec == std::errc() && read.ptr == end)
      return item;
  }
  return -1;
}

}  // namespace QuestSystems::Adventure
