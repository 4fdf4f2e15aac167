#pragma once

#include <string>

#include "common/core/port.h"

/// The interface by which quests recognise a creature.
struct QuestCreature {
  virtual ~QuestCreature() = default;
  virtual const std::string& KindName() const = 0;  // the kind's name in quests, such as "Sheep"
  virtual bool IsHuman() const { return false; }
  virtual bool IsTamed() const { return false; }
  virtual bool IsRidden() const { return false; }
};

/// Shows markers above the creatures that a world quest asks for.
struct CreatureMarks : Common::Port<CreatureMarks> {
  virtual ~CreatureMarks() = default;
  /// Adds or removes the creature's marker. Call it when the creature spawns, and when it is
  /// mounted, dismounted or tamed.
  virtual void HandleMobIndicator(QuestCreature&) {}
};
