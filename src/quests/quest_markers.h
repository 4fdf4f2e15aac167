// Creatures that a quest of the world is about carry a marker until it is done.
#pragma once

#include <string>

#include "player/progress/quest.h"
#include "ports/quest_creature.h"

namespace QuestMarkers {
/// What the port CreatureMarks does.
void HandleMobIndicator(QuestCreature& creature);
/// All of them. The quests have changed.
void CheckMobsIndicatorState();

/// The unfinished quest of the world that the player does with any human; none without one.
const Quest* ShouldHumanHaveIndicator();
/// The same for an animal.
const Quest* ShouldMobHaveIndicator(const std::string& animal, bool tamed);
}  // namespace QuestMarkers
