#pragma once

#include <optional>
#include <string>

#include "common/core/port.h"

/// The survival mode, in which monsters come at night. The defaults are those of a peaceful
/// edition.
struct Survival : Common::Port<Survival> {
  virtual ~Survival() = default;
  /// True while a night's wave of monsters is under way.
  virtual bool nightActivated() { return false; }
  /// True during the night hours, whether or not the wave has begun.
  virtual bool isTimeToFight() { return false; }
  /// Between two fights, tells the player how long it is until the next one. Empty in an edition
  /// without fights.
  virtual std::string NextFight() { return ""; }
  /// True if the player has hit points and hunger, so that food and health items should drop.
  virtual bool hasUseForItems() { return false; }
  /// Returns how long the player has survived, in days of game time.
  virtual float survivedTime() { return 0; }

  /// Handles the player's death, for instance by showing the game-over popup. The hit points are
  /// restored right after this returns.
  virtual void OnPlayerDied() {}
  /// Records that a grenade was thrown or a vest put on during a night's wave, so that it is
  /// refunded if the night is tried again.
  virtual void OnItemUsedUp(int /*craftableId*/) {}

  /// True if the player may own several of that weapon. `weaponId` is a Craftable::weaponId.
  virtual bool CanOwnMoreThanOne(int /*weaponId*/) { return true; }
  virtual void EquipWeaponWithId(int /*weaponId*/) {}
};

/// The player's score in the survival mode.
struct SurvivalScore : Common::Port<SurvivalScore> {
  virtual ~SurvivalScore() = default;
  /// Returns the score, or nothing in an edition that keeps none.
  virtual std::optional<float> leaderboardPoints() { return std::nullopt; }
};
