#pragma once

#include "common/core/stored_record.h"
#include "common/scene/singletons.h"

/// Which blueprints the player may craft. The first that he ever sees are free, each of the others
/// costs tickets once.
class BlueprintUnlocks : public Common::Managers::Singleton<BlueprintUnlocks> {
 public:
  static constexpr int blueprintsInitiallyUnlocked = 3;  // of those that are new since the start

  /// By the id of the craftable. To be asked in the catalogue's order.
  bool IsUnlocked(int id);
  void UnlockBlueprint(int id);

 private:
  struct BlueprintUnlockStats {
    int id = 0;
    bool unlocked = false;
    DESCRIBE(BlueprintUnlockStats, void, id, unlocked)
  };
  /// The entry of one, made if there is none.
  BlueprintUnlockStats& Entry(int id);

  Common::Utils::StoredRecord<std::vector<BlueprintUnlockStats>> list_{
      "blueprints.unlocked.by.tickets"};
  int unlockedBlueprintsCounter_ = 0;  // for free
};
