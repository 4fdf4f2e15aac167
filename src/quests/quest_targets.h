#pragma once

#include <vector>

#include "ports/quest_type.h"

namespace QuestTargets {
/// The blocks, resources or craftables that this player can get in the loaded world: quests ask for
/// nothing else.
std::vector<int> InReach(ParameterType kind);
}  // namespace QuestTargets
