// A dialogue is scripted through the keys of its texts:
//
//   scene.potter.start.line.0             the giver says it
//   scene.potter.start.line.1.player      the player's answers, a line each
//   scene.potter.start.line.2.if.0        said only after the first answer; .if.1 after the second
//   scene.potter.start.line.3.player      a single answer ends the talk
//
// The groups are "start", "not_done", "done_partially", "done" and "afterDone". Missing line
// numbers are skipped. A line may end with markers: {Q} announces a new quest, {7} names resource
// 7. A second answer "{x}" isn't shown; it makes the dialogue go on after the only answer.
//
// After the quest the giver says a random one of the "afterDone" lines 0 to 9. A giver without such
// lines uses those of the shared script "deafultAfterDone".
#pragma once

#include <string>
#include <vector>

#include "quests/adventure/quest_data_item.h"

namespace QuestSystems::Adventure {

/// The content of one step of a dialogue.
struct AdventureScreenData {
  std::string mainText;  // what the quest giver says; empty if the dialogue step has only answers
  std::vector<std::string> options;
};

class QuestTranslationsParser {
 public:
  enum class Step { GoesOn, Finishes, NothingToSay };
  /// Fills `screen` with the dialogue's next step and advances the quest's `currentLine`. Returns
  /// whether the dialogue goes on after this step, ends with it, or had nothing left to say.
  static Step GetDialogUntil(QuestDataItem& quest, AdventureScreenData& screen);

  /// Removes the markers, such as {Q} or {7}, from the text and returns them without their braces.
  static std::vector<std::string> TakeMarkers(std::string& text);
  /// Returns the resource id in the first marker that is a number, or -1 if none is.
  static int CheckForItemMarker(const std::vector<std::string>& markers);
};

}  // namespace QuestSystems::Adventure
