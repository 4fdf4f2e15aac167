#pragma once

#include "cooking/upgrade_effect.h"
#include "framework/config/model_module.h"
#include "framework/config/symbols_helper.h"

namespace Common::Managers {

/// The rules of the kitchen. D stands for the key of a device, such as
/// "pizza.oven".
class CookingModule : public ModelModule {
 public:
  using Effect = Cooking::UpgradeEffect;

  CookingModule();

  const Setting<bool> IsCookingEnabled{this, "cooking.enabled", true};
  /// The title screen leads into the kitchen.
  const Setting<bool> IsCookingOnStart{this, "cooking.on.start", false};
  const Setting<bool> IsLeaveButtonEnabled{this, "cooking.leave.button.enabled",
                                           !SymbolsHelper::isIOS};
  /// How steeply the levels grow.
  const Setting<float> GetBaseExpFactor{this, "cooking.xp.factor", 0.1f};
  /// For each device that is filled up.
  const Setting<int> GetRestockPrice{this, "cooking.restock.price", 100};
  const Setting<int> MoneyPerAd{this, "cooking.money.per.ad", 1000};
  // Customers of one wave.
  const Setting<int> BaseCustomersNumber{this, "cooking.customers.base", 3};
  const Setting<int> MaxCustomersNumber{this, "cooking.customers.max", 10};
  const Setting<float> CustomersPerPrestige{this, "cooking.customers.per.prestige", 0.3f};
  const Setting<float> CustomersPerIntensity{this, "cooking.customers.per.intensity", 0.1f};
  /// Intensity goes round from 0 up to but without this.
  const Setting<int> MaxIntensity{this, "cooking.max.intensity", 5};
  // The money that a wave must bring for a bonus, and the bonus as a part of
  // it.
  const Setting<int> BonusGoalBaseMoney{this, "cooking.bonus.base.money", 100};
  const Setting<int> BonusGoalMoneyPerPrestige{this, "cooking.bonus.money.per.prestige", 50};
  const Setting<int> BonusGoalMoneyPerIntensity{this, "cooking.bonus.money.per.intensity", 10};
  const Setting<int> BonusGoalMaxMoney{this, "cooking.bonus.money.max", 10000};
  const Setting<float> BonusGoalPrestigePercent{this, "cooking.bonus.prestige.percent", 0.01f};
  const Setting<float> BonusGoalMoneyPercent{this, "cooking.bonus.money.percent", 0.5f};
  /// What each guest who was served adds to the player's fame.
  const Setting<int> PrestigePerCustomer{this, "cooking.prestige.per.customer", 2};
  // Seconds that a wave lasts, and between two customers; factors are relative
  // changes.
  const Setting<float> WaveTimePerCustomer{this, "cooking.wave.time.per.customer", 30};
  const Setting<float> WaveTimeMultiplierPerIntensity{this, "cooking.wave.time.multi.per.intensity",
                                                      -0.05f};
  const Setting<float> SpawnTimePerCustomer{this, "cooking.spawn.time.per.customer", 3};
  const Setting<float> SpawnTimeMultiModifierPerIntensity{
      this, "cooking.spawn.time.modifier.per.intensity", -0.05f};
  const Setting<float> SpawnTimeDeviation{this, "cooking.spawn.time.deviation", 2};

  /// The level that the player needs to have the device.
  int GetDevicePrestigeRequirement(const std::string& D) const;
  int GetDeviceUnlockPrice(const std::string& D) const;
  /// The highest level of its upgrades, counted from 0.
  int GetDeviceMaxUpgradeLevel(const std::string& D) const;
  /// What the step to a level costs.
  int GetUpgradePrice(const std::string& D, int level) const;
  float GetUpgradeValue(const std::string& D, Effect effect, int level) const;
};

}  // namespace Common::Managers

namespace Cooking {
/// As they are configured.
const Common::Managers::CookingModule& Settings();
}  // namespace Cooking
