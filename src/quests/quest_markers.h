// Shows a marker above each creature that an unfinished world quest is about.
#pragma once

#include <string>

#include "player/progress/quest.h"
#include "ports/quest_creature.h"

namespace QuestMarkers {
/// Adds or removes the creature's marker, as the current quests require.
void HandleMobIndicator(QuestCreature& creature);
/// Updates the markers of all creatures. Call it when the quests have changed.
void CheckMobsIndicatorState();

/// Returns an unfinished world quest that any human counts for, or null.
const Quest* ShouldHumanHaveIndicator();
/// Returns an unfinished world quest that an animal of this kind counts for, or null.
const Quest* ShouldMobHaveIndicator(const std::string& animal, bool tamed);
}  // namespace QuestMarkers
