#pragma once

#include "common/core/stored_record.h"
#include "common/scene/singletons.h"

/// Remembers which blueprints the player has unlocked. The first few are free; each of the others
/// costs tickets once.
class BlueprintUnlocks : public Common::Managers::Singleton<BlueprintUnlocks> {
 public:
  static constexpr int blueprintsInitiallyUnlocked = 3;  // free unlocks in one run of the game

  /// Whether the blueprint with this craftable id is unlocked. The first ids never asked for before
  /// are unlocked for free by this call, so ask in the catalogue's order.
  bool IsUnlocked(int id);
  void UnlockBlueprint(int id);

 private:
  struct BlueprintUnlockStats {
    int id = 0;
    bool unlocked = false;
    DESCRIBE(BlueprintUnlockStats, void, id, unlocked)
  };
  /// Returns the unlock record of the blueprint `id`, creating it if needed.
  BlueprintUnlockStats& Entry(int id);

  Common::Utils::StoredRecord<std::vector<BlueprintUnlockStats>> list_{
      "blueprints.unlocked.by.tickets"};
  int unlockedBlueprintsCounter_ = 0;  // free unlocks given in this run
};
