#pragma once

#include <optional>

#include "common/core/port.h"

/// The mode in which monsters come at night.
struct Survival : Common::Port<Survival> {
  virtual ~Survival() = default;
  /// A night of monsters is on.
  virtual bool nightActivated() { return false; }
  /// The hours in which there are fights, whether they have begun or not.
  virtual bool isTimeToFight() { return false; }
  /// The player gets hurt and hungry, and takes up what helps him.
  virtual bool hasUseForItems() { return false; }
  /// In days.
  virtual float survivedTime() { return 0; }

  /// He has no hit points left. He gets them all back as soon as this returns.
  virtual void OnPlayerDied() {}

  // The player's weapons, by the ids that recipes have for them
  virtual bool CanOwnMoreThanOne(int /*weaponId*/) { return true; }
  virtual void EquipWeaponWithId(int /*weaponId*/) {}
};

/// What is counted there.
struct SurvivalScore : Common::Port<SurvivalScore> {
  virtual ~SurvivalScore() = default;
  /// None where no points are counted.
  virtual std::optional<float> leaderboardPoints() { return std::nullopt; }
};
