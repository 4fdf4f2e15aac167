#pragma once

#include <string>

#include "ports/quest_type.h"

/// The words for a kind of quest, in the player's language.
namespace QuestTexts {
std::string GetQuestTitle(QuestType type);
/// With the number of steps in it.
std::string GetQuestDescription(QuestType type, int valueToSet);
}  // namespace QuestTexts
