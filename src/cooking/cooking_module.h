#pragma once

#include "cooking/upgrade_effect.h"
#include "framework/config/model_module.h"
#include "framework/config/symbols_helper.h"

namespace Common::Managers {

/// The settings of the cooking game. A parameter D is the key of a device, such as "pizza.oven".
class CookingModule : public ModelModule {
 public:
  using Effect = Cooking::UpgradeEffect;

  CookingModule();

  const Setting<bool> IsCookingEnabled{this, "cooking.enabled", true};
  /// If true, the title screen's start button opens the kitchen instead of the world.
  const Setting<bool> IsCookingOnStart{this, "cooking.on.start", false};
  const Setting<bool> IsLeaveButtonEnabled{this, "cooking.leave.button.enabled",
                                           !SymbolsHelper::isIOS};
  /// How steeply the prestige needed for the next kitchen level grows: it is 10 * sinh(factor *
  /// level + 1).
  const Setting<float> GetBaseExpFactor{this, "cooking.xp.factor", 0.1f};
  /// The coins that a restock costs for each ingredient box that isn't full. The first restock of
  /// each kitchen day is free.
  const Setting<int> GetRestockPrice{this, "cooking.restock.price", 100};
  const Setting<int> MoneyPerAd{this, "cooking.money.per.ad", 1000};
  // The number of customers in a wave is a base plus a share for each prestige level and each step
  // of intensity, up to a maximum.
  const Setting<int> BaseCustomersNumber{this, "cooking.customers.base", 3};
  const Setting<int> MaxCustomersNumber{this, "cooking.customers.max", 10};
  const Setting<float> CustomersPerPrestige{this, "cooking.customers.per.prestige", 0.3f};
  const Setting<float> CustomersPerIntensity{this, "cooking.customers.per.intensity", 0.1f};
  /// The length of the difficulty cycle: a kitchen's intensity rises by 1 with each wave, and wraps
  /// to 0 when it reaches this value.
  const Setting<int> MaxIntensity{this, "cooking.max.intensity", 5};
  // A wave's money goal is a base plus coins for each prestige level and each step of intensity, up
  // to a maximum. The "Percent" values give the bonus for reaching it, as fractions of the goal.
  const Setting<int> BonusGoalBaseMoney{this, "cooking.bonus.base.money", 100};
  const Setting<int> BonusGoalMoneyPerPrestige{this, "cooking.bonus.money.per.prestige", 50};
  const Setting<int> BonusGoalMoneyPerIntensity{this, "cooking.bonus.money.per.intensity", 10};
  const Setting<int> BonusGoalMaxMoney{this, "cooking.bonus.money.max", 10000};
  const Setting<float> BonusGoalPrestigePercent{this, "cooking.bonus.prestige.percent", 0.01f};
  const Setting<float> BonusGoalMoneyPercent{this, "cooking.bonus.money.percent", 0.5f};
  /// The prestige that the kitchen gains for each served customer.
  const Setting<int> PrestigePerCustomer{this, "cooking.prestige.per.customer", 2};
  // A wave's time limit and the gap between two arrivals, in seconds. A multiplier is a relative
  // change: -0.05 means 5 % less.
  const Setting<float> WaveTimePerCustomer{this, "cooking.wave.time.per.customer", 30};
  const Setting<float> WaveTimeMultiplierPerIntensity{this, "cooking.wave.time.multi.per.intensity",
                                                      -0.05f};
  const Setting<float> SpawnTimePerCustomer{this, "cooking.spawn.time.per.customer", 3};
  const Setting<float> SpawnTimeMultiModifierPerIntensity{
      this, "cooking.spawn.time.modifier.per.intensity", -0.05f};
  const Setting<float> SpawnTimeDeviation{this, "cooking.spawn.time.deviation", 2};

  /// Returns the prestige level from which the device can be unlocked.
  int GetDevicePrestigeRequirement(const std::string& D) const;
  int GetDeviceUnlockPrice(const std::string& D) const;
  /// Returns the device's highest upgrade level, counted from 0.
  int GetDeviceMaxUpgradeLevel(const std::string& D) const;
  /// Returns the price of upgrading the device to `level` from the level below.
  int GetUpgradePrice(const std::string& D, int level) const;
  float GetUpgradeValue(const std::string& D, Effect effect, int level) const;
};

}  // namespace Common::Managers

namespace Cooking {
/// Returns the cooking settings of the running game.
const Common::Managers::CookingModule& Settings();
}  // namespace Cooking
