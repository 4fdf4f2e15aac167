/*
 * Keeps the player's state at dusk in the world's records and gives it back when a night is
 * repeated. Take starts a new snapshot with an empty list, OnItemUsedUp extends that list during
 * the night, and the two Restore methods read what was saved.
 */
#include "nights/dusk_checkpoint.h"

#include "player/inventory/player_data.h"
#include "player/player.h"

namespace Gameplay {

void DuskCheckpoint::Take() {
  const auto* fighter = ArmedPlayer::get();
  const Player* player = Player::get();
  // Without a player the earlier snapshot and list stay as they are.
  if (!fighter || !player) return;
  const auto* inventory = fighter->Owner().Get<Inventory>();
  Snapshot now{player->Owner().Position(), fighter->vest(), {}};
  if (inventory) now.items = inventory->items();
  snapshot_.Save(std::move(now));
  usedUp_.Save({});
}

void DuskCheckpoint::OnItemUsedUp(int craftableId) {
  usedUp_->push_back(craftableId);
  usedUp_.Save();
}

void DuskCheckpoint::RestorePosition() const {
  if (Player* player = Player::get(); player && snapshot_->position)
    player->SetDown(*snapshot_->position);
}

void DuskCheckpoint::RestoreEquipment() {
  auto* fighter = ArmedPlayer::get();
  if (!fighter || !snapshot_->position) return;
  fighter->Wear(snapshot_->vest);
  if (auto* inventory = fighter->Owner().Get<Inventory>()) inventory->FillUpTo(snapshot_->items);
  for (int craftableId : *usedUp_) PlayerData::get().playerItems.AddCraftable(craftableId, 1);
  // The list is emptied after the refund, so a second call can't hand out the same items again.
  usedUp_.Save({});
}

void DuskCheckpoint::Clear() {
  snapshot_.Save({});
  usedUp_.Save({});
}

}  // namespace Gameplay
