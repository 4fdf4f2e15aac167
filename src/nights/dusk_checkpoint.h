#pragma once

#include <optional>

#include "combat/weapons/armed_player.h"
#include "combat/weapons/inventory.h"
#include "worlds/storage/world_ledger.h"
#include "worlds/storage/world_record.h"

namespace Gameplay {

/// The player's position and equipment at the start of the night, so that a lost or interrupted
/// night can be played again on the same terms.
class DuskCheckpoint {
 public:
  /// Records the player's present position, vest and arrows, and empties the list of used-up items.
  void Take();
  /// Notes that a crafted item, such as a grenade or a vest, has left the inventory in this night.
  void OnItemUsedUp(int craftableId);
  /// Moves the player back to the position recorded at dusk, if there is one.
  void RestorePosition() const;
  /// Gives the player back the vest and arrows recorded at dusk, and the crafted items used up
  /// since.
  void RestoreEquipment();
  void Clear();

 private:
  struct Snapshot {
    std::optional<engine::vec3> position;  // the middle of the player's body
    ArmedPlayer::Vest vest;
    std::vector<Inventory::InitialInventoryItem> items;
    DESCRIBE(Snapshot, void, position, vest, items)
  };
  WorldRecord<Snapshot> snapshot_{"nights.dusk"};
  /// The craftable ids of the items used up since dusk. The main inventory is shared by all worlds,
  /// so a snapshot of it would also refund what was used in another world.
  WorldLedger<std::vector<int>> usedUp_{"nights.usedUp"};
};

}  // namespace Gameplay
