#pragma once

#include "framework/config/model_module.h"

/// The settings of the worlds: their prices, and whether each has its own quests and recipes.
class WorldsSettingsModule : public Common::Managers::ModelModule {
 public:
  /// True if the player may have several worlds.
  bool GetWorldsEnabled() const { return changeWorldEnabled_() != 0; }
  int GetFreeWorlds() const { return contextIAP().isAdsFree ? 9999 : freeWorlds_(); }
  int GetNewWorldCost() const { return contextIAP().isAdsFree ? 0 : newWorldCost_(); }
  int GetNewWorldCostCurrency() const {
    return contextIAP().isAdsFree ? 0 : newWorldCostCurrency_();
  }
  /// How worlds are paid for: 0 means coins, and any other value videos.
  const Setting<int> GetUnlockType{this, "worlds.paymentType", 0};
  /// True if some recipes are available only in their own world.
  bool GetCraftRecipesPerWorldEnabled() const { return worldHiddenCrafting_() != 0; }
  /// True in the variant of the game that sells worlds in a shop.
  bool IsThisGameZanthe() const { return worldsZantheSelection_() != 0; }
  bool GetWorldsZantheSelection() const { return IsThisGameZanthe(); }
  const Setting<int> GetCostOfBlockDefault{this, "currency.zanthe.costblock", 10};
  const Setting<int> GetCostOfClothesDefault{this, "currency.zanthe.costclothes", 200};
  const Setting<int> GetWorldsStartCurrency{this, "worlds.starting.currency", 1450};
  /// True if each world has quests of its own.
  const Setting<bool> AreWorldQuestEnabled{this, "worlds.quest.enabled", false};
  const Setting<bool> AreWorldQuestUnlimited{this, "worlds.quest.unlimited", false};

 private:
  const Setting<int> changeWorldEnabled_{this, "worlds.enabled", 1};
  const Setting<int> freeWorlds_{this, "worlds.freeWorlds", 3};
  const Setting<int> newWorldCost_{this, "worlds.worldsCost", 1};
  const Setting<int> newWorldCostCurrency_{this, "worlds.worldsCost.currency", 100};
  const Setting<int> worldHiddenCrafting_{this, "worlds.crafting.hidden", 0};
  const Setting<int> worldsZantheSelection_{this, "worlds.zanthe.selection", 0};
};
