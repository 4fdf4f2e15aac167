#pragma once

#include <string>
#include <vector>

#include "ports/quest_type.h"

namespace QuestTargets {
/// The blocks, resources or craftables that this player can get in the loaded world: quests ask for
/// nothing else.
std::vector<int> InReach(ParameterType kind);
/// Those that live there in the wild and can be tamed.
std::vector<std::string> Animals();
}  // namespace QuestTargets
