/*
 * Finds the next step of a dialogue by building text keys from the quest's name, its state and a
 * line number, and looking them up until one has a text. The position is kept in the quest:
 * GetDialogUntil resumes at `currentLine` and uses `lastChoosedOption` to pick lines that depend
 * on an answer. Nothing here resets these two fields or changes the quest's state. After the
 * quest, Chat draws random lines instead and leaves the position alone.
 */
#include "quests/adventure/quest_translations_parser.h"

#include <charconv>
#include <sstream>

#include "common/core/collections.h"
#include "engine/core/log.h"
#include "quests/adventure/adventure_words.h"

namespace QuestSystems::Adventure {

using Step = QuestTranslationsParser::Step;

namespace {
constexpr int MaxGap = 200;    // the missing line numbers in a row after which a dialogue ends
constexpr int ChatLines = 10;  // the number of lines from which the chat after a quest is drawn
constexpr const char* SharedChat = "deafultAfterDone";

// The names are parts of the text keys, so they must match the translations. A quest in state
// `started` shares the lines of `notDone`, as its resource hasn't been counted yet.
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

std::string LineText(const std::string& script, EQuestState state, int line,
                     const char* suffix = "") {
  return AdventureWords::Get(
      engine::Join("scene.", script, ".", ChooseState(state), ".line.", line) + suffix);
}

Step ParseOptionsLine(const std::string& text, std::vector<std::string>& options) {
  options.clear();
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);)
    if (!line.empty()) options.push_back(line);
  // Decided before the list is shortened, so that a lone answer followed by "{x}" still goes on.
  // "Yes" and "No" on two lines go on with two options, "Bye" alone finishes, and "Tell me" with
  // "{x}" below it goes on with one option.
  const bool isChoice = options.size() > 1;
  if (isChoice && options[1].find("{x}") != std::string::npos) options.resize(1);
  return isChoice ? Step::GoesOn : Step::Finishes;
}

/// Returns the name of the script with the giver's lines after the quest. Givers without such lines
/// use a shared script.
const std::string& ChatScriptOf(const QuestDataItem& quest) {
  // Static because the function returns a reference, which must outlive the call.
  static const std::string shared = SharedChat;
  for (int line = 0; line < ChatLines; ++line)
    if (!LineText(quest.questName, EQuestState::afterDone, line).empty()) return quest.questName;
  return shared;
}

Step Chat(const QuestDataItem& quest, AdventureScreenData& screen) {
  const std::string& script = ChatScriptOf(quest);
  std::vector<std::string> lines, answers;
  for (int line = 0; line < ChatLines; ++line) {
    if (auto text = LineText(script, quest.questState, line); !text.empty()) lines.push_back(text);
    // The answers come from the shared script even if the giver has lines of its own.
    if (auto text = LineText(SharedChat, quest.questState, line, ".player"); !text.empty())
      answers.push_back(text);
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
  // With `currentLine` at 3, the numbers 3 to 202 are tried. For each number, the plain line comes
  // before the one for the last answer, and the player's answers are read only if both are
  // missing.
  for (int line = quest.currentLine; line < quest.currentLine + MaxGap; ++line) {
    auto lineText = [&](const char* suffix) {
      return LineText(quest.questName, quest.questState, line, suffix);
    };
    Step step = Step::GoesOn;
    screen.mainText = lineText("");
    if (screen.mainText.empty()) screen.mainText = lineText(afterAnswer.c_str());
    if (screen.mainText.empty()) {
      const std::string answers = lineText(".player");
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
  // A brace at the very beginning is part of the text, not a marker.
  for (auto open = text.find('{', 1); open != text.npos; open = text.find('{', open)) {
    const auto close = text.find('}', open);
    if (close == text.npos) break;
    markers.push_back(text.substr(open + 1, close - open - 1));
    // The text behind the marker moves up to `open`, so the search resumes there and finds
    // adjacent markers. "Take this{7}{Q}" becomes "Take this" with the markers "7" and "Q".
    text.erase(open, close + 1 - open);
  }
  return markers;
}

int QuestTranslationsParser::CheckForItemMarker(const std::vector<std::string>& markers) {
  for (const std::string& marker : markers) {
    int item = 0;
    const char* end = marker.data() + marker.size();
    // The number must fill the whole marker: "7" gives 7, while "7x" and "Q" are skipped.
    if (auto read = std::from_chars(marker.data(), end, item);
        read.ec == std::errc() && read.ptr == end)
      return item;
  }
  return -1;
}

}  // namespace QuestSystems::Adventure
