/*
 * Keeps a saved list with one record for each blueprint asked about; both public methods go
 * through `Entry`, which creates missing records.
 */
#include "crafting/panels/blueprint_unlocks.h"

#include <algorithm>

// Use the returned reference at once: the next new record may move the list.
BlueprintUnlocks::BlueprintUnlockStats& BlueprintUnlocks::Entry(int id) {
  auto found = std::ranges::find(*list_, id, &BlueprintUnlockStats::id);
  if (found != list_->end()) return *found;
  const bool free = unlockedBlueprintsCounter_ < blueprintsInitiallyUnlocked;
  if (free) ++unlockedBlueprintsCounter_;
  list_->push_back({id, free});
  list_.Save();
  return list_->back();
}

bool BlueprintUnlocks::IsUnlocked(int id) { return Entry(id).unlocked; }

void BlueprintUnlocks::UnlockBlueprint(int id) {
  Entry(id).unlocked = true;
  list_.Save();
}
