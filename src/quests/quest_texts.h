#pragma once

#include <string>

#include "ports/quest_type.h"

/// The title and description of each quest type, in the player's language.
namespace QuestTexts {
std::string GetQuestTitle(QuestType type);
/// Returns the translated description of this quest type, with `valueToSet` filled in as the number
/// of steps.
std::string GetQuestDescription(QuestType type, int valueToSet);
}  // namespace QuestTexts
