#pragma once

#include "common/scene/singletons.h"
#include "player/inventory/player_items.h"
#include "player/progress/player_quests.h"

/// The player's inventory and quest progress, loaded on first use:
///
///   PlayerData::get().playerItems.AddResource(8, 2);
class PlayerData : public Common::Managers::Singleton<PlayerData> {
 public:
  PlayerItems playerItems = PlayerItems::LoadFromPlayerPrefs();
  PlayerQuests playerQuests = PlayerQuests::LoadFromPlayerPrefs();

  /// Reloads the inventory, the quest progress and the bought worlds, dropping unsaved changes.
  void OnWorldChange();
};
