/*
 * Reloads the player's data in place, while the listeners for quest changes stay subscribed.
 */
#include "player/inventory/player_data.h"

#include "worlds/storage/player_worlds.h"

void PlayerData::OnWorldChange() {
  playerItems = PlayerItems::LoadFromPlayerPrefs();
  // The assignment below replaces the whole object, so the listeners are set aside first.
  auto listeners = std::move(playerQuests.onWorldQuestChange);
  playerQuests = PlayerQuests::LoadFromPlayerPrefs();
  playerQuests.onWorldQuestChange = std::move(listeners);
  PlayerWorlds::LoadFromPlayerPrefs();
}
