#pragma once

#include <string>
#include <vector>

#include "quests/quest_kind.h"

namespace QuestTargets {
/// Returns the ids of the blocks, resources or craftables that the player can easily get in the
/// loaded world. World quests ask for no others.
std::vector<int> InReach(ParameterType kind);
/// Removes the craftables that a quest of this kind can't be about.
void KeepSuiting(const QuestKind& kind, std::vector<int>& craftables);
/// Returns the names of the tameable animals that live wild in the loaded world and have an icon.
std::vector<std::string> Animals();
/// Returns how many more steps of this kind of quest the player could do now, such as the unowned
/// clothes that the player's level allows; INT_MAX for kinds without a limit.
int StepsLeft(QuestType kind);
/// Whether the loaded world has what a kind of quest needs, such as water or animals to ride.
bool LandHas(QuestKind::Need need);
}  // namespace QuestTargets
