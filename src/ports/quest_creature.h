#pragma once

#include <string>

#include "common/core/port.h"

/// Role of a creature's component: quests may ask for it.
struct QuestCreature {
  virtual ~QuestCreature() = default;
  virtual const std::string& KindName() const = 0;  // as quests call it
  virtual bool IsHuman() const { return false; }
  virtual bool IsTamed() const { return false; }
  virtual bool IsRidden() const { return false; }
};

/// Whoever marks the creatures that a quest of the world is about.
struct CreatureMarks : Common::Port<CreatureMarks> {
  virtual ~CreatureMarks() = default;
  /// Marks the creature, or takes its marker away. To be called when it comes into the world, is
  /// mounted, left or tamed.
  virtual void HandleMobIndicator(QuestCreature&) {}
};
