/*
 * Builds the random contents of one wave from the settings and the kitchen's progress, and records
 * the customers that were served. GenerateWave chooses the customers first, because the time limit
 * depends on how many of them there are. The generator keeps no state between calls.
 */
#include "cooking/wave.h"

#include <algorithm>

#include "common/core/collections.h"
#include "cooking/game_product.h"

namespace Cooking {

// Adds the entry that isDone() counts. The money isn't added to moneyCollected here.
void Wave::NotifyCustomerServed(int money, float timeLeft) {
  servedCustomers.push_back({true, timeLeft, static_cast<float>(money)});
}

Wave WaveGenerator::GenerateWave() const {
  Wave wave;
  wave.customers = GenerateCustomers();
  wave.bonusGoal = GenerateBonusGoal();
  wave.timeLimit = CalculateTimeLimit(static_cast<int>(wave.customers.size()));
  return wave;
}

// Clamps before rounding. With 0.5 per prestige level, a base of 4 and 0.25 per intensity,
// prestige 3 and intensity 2 give 1.5 + 4 + 0.5 = 6 customers.
int WaveGenerator::CustomersNumber() const {
  const float number = settings.CustomersPerPrestige() * static_cast<float>(prestige) +
                       static_cast<float>(settings.BaseCustomersNumber()) +
                       settings.CustomersPerIntensity() * static_cast<float>(intensity);
  return engine::RoundToInt(
      std::clamp(number, 0.0f, static_cast<float>(settings.MaxCustomersNumber())));
}

std::vector<CustomerConfig> WaveGenerator::GenerateCustomers() const {
  std::vector<CustomerConfig> customers;
  // Without dishes there is nothing to order. Such a wave has no customers, so isDone() is true
  // from the start.
  if (menu.empty()) return customers;
  std::vector<GameProduct*> notYetOrdered = newDishes;
  float spawnTimeSum = 0;
  for (int number = 1; number <= CustomersNumber(); ++number) {
    // New dishes are drawn without repetition until none is left; after that, the whole menu is
    // drawn from, with repetition.
    const auto& choice = notYetOrdered.empty() ? menu : notYetOrdered;
    GameProduct* product = choice[engine::Random::Range(0, static_cast<int>(choice.size()))];
    std::erase(notYetOrdered, product);
    // Gaps add up to arrival times: gaps of 2, 5 and 4 give 2, 7 and 11.
    spawnTimeSum += CalculateCustomerSpawnTime(number);
    customers.push_back({product, spawnTimeSum,
                         patience * (product->baseWaitTime + 3 * static_cast<float>(intensity))});
  }
  return customers;
}

float WaveGenerator::CalculateCustomerSpawnTime(int number) const {
  if (number == 1) return 2;
  const float deviation = settings.SpawnTimeDeviation();
  return (settings.SpawnTimePerCustomer() + engine::Random::Range(-deviation, deviation)) *
         (settings.SpawnTimeMultiModifierPerIntensity() + 1);
}

float WaveGenerator::CalculateTimeLimit(int customers) const {
  return settings.WaveTimePerCustomer() * static_cast<float>(customers) *
         (settings.WaveTimeMultiplierPerIntensity() * static_cast<float>(intensity) + 1);
}

BonusGoalInfo WaveGenerator::GenerateBonusGoal() const {
  const int required =
      std::min(settings.BonusGoalMaxMoney(), settings.BonusGoalBaseMoney() +
                                                 settings.BonusGoalMoneyPerPrestige() * prestige +
                                                 settings.BonusGoalMoneyPerIntensity() * intensity);
  // Both bonuses are rounded shares of the capped goal: a goal of 200 and a fraction of 0.1 give
  // 20.
  auto shareOfGoal = [&](float fraction) {
    return engine::RoundToInt(fraction * static_cast<float>(required));
  };
  return {required, shareOfGoal(settings.BonusGoalMoneyPercent()),
          static_cast<float>(shareOfGoal(settings.BonusGoalPrestigePercent()))};
}

}  // namespace Cooking
