// The script of a talk is in the texts' keys:
//
//   scene.potter.start.line.0             he says it
//   scene.potter.start.line.1.player      the player's answers, a line each
//   scene.potter.start.line.2.if.0        he says it after the first answer; .if.1 after the second
//   scene.potter.start.line.3.player      a single answer ends the talk
//
// The groups are "start", "not_done", "done_partially", "done" and "afterDone". Missing lines are
// passed over. A line may end with marks: {Q} announces a new quest, {7} names resource 7. A second
// answer "{x}" stands for none, and the talk goes on after the first.
//
// Once all is done people just chat: they say any of the lines 0 to 9, each time another one. Who
// has no such lines says what everybody says, those of "deafultAfterDone".
#pragma once

#include <string>
#include <vector>

#include "quests/adventure/quest_data_item.h"

namespace QuestSystems::Adventure {

/// What is seen at one step of a talk.
struct AdventureScreenData {
  std::string mainText;  // empty: only the player speaks
  std::vector<std::string> options;
};

class QuestTranslationsParser {
 public:
  enum class Step { GoesOn, Finishes, NothingToSay };
  /// Finds the next words of the talk, and moves it on.
  static Step GetDialogUntil(QuestDataItem& quest, AdventureScreenData& screen);

  /// Takes the marks out of a text, without their braces.
  static std::vector<std::string> TakeMarkers(std::string& text);
  /// The first one that is a number, or -1.
  static int CheckForItemMarker(const std::vector<std::string>& markers);
};

}  // namespace QuestSystems::Adventure
