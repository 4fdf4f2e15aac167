// Creatures that a quest of the world is about carry a marker until it is done.
#pragma once

#include <string>

#include "player/progress/quest.h"

/// Role of a creature's component: quests may ask for it.
struct QuestCreature {
  virtual ~QuestCreature() = default;
  virtual const std::string& KindName() const = 0;  // as quests call it
  virtual bool IsHuman() const { return false; }
  virtual bool IsTamed() const { return false; }
  virtual bool IsRidden() const { return false; }
};

namespace QuestMarkers {
/// Marks the creature, or takes its marker away. To be called when it comes into the world, is
/// mounted, left or tamed.
void HandleMobIndicator(QuestCreature& creature);
/// All of them. The quests have changed.
void CheckMobsIndicatorState();

/// The unfinished quest of the world that the player does with any human; none without one.
const Quest* ShouldHumanHaveIndicator();
/// The same for an animal.
const Quest* ShouldMobHaveIndicator(const std::string& animal, bool tamed);
}  // namespace QuestMarkers
