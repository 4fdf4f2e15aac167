#pragma once

#include <string>
#include <vector>

#include "quests/quest_kind.h"

namespace QuestTargets {
/// The blocks, resources or craftables that this player can get in the loaded world: quests ask for
/// nothing else.
std::vector<int> InReach(ParameterType kind);
/// Leaves those that a quest of the kind may be about.
void KeepSuiting(const QuestKind& kind, std::vector<int>& craftables);
/// Those that live there in the wild and can be tamed.
std::vector<std::string> Animals();
/// How often he can still do what the kind counts: clothes come to an end.
int StepsLeft(QuestType kind);
/// Whether the landscape of the loaded world has it, or such animals live there.
bool LandHas(QuestKind::Need need);
}  // namespace QuestTargets
