// A day in the kitchen: who comes, how long it lasts, and what it must bring.
#pragma once

#include <vector>

#include "cooking/contracts.h"
#include "cooking/cooking_module.h"

namespace Cooking {

struct Wave {
  std::vector<CustomerConfig> customers;  // in the order they come
  std::vector<CustomerServedInfo> servedCustomers;
  float timeLimit = 0;  // seconds
  int moneyCollected = 0;
  float prestigeCollected = 0;
  BonusGoalInfo bonusGoal;
  float timer = 0;   // seconds since it began
  int newLevel = 0;  // the kitchen's, if this day brought one

  bool isDone() const { return servedCustomers.size() >= customers.size() || timer > timeLimit; }
  bool GoalReached() const { return moneyCollected >= bonusGoal.moneyRequired; }
  void NotifyCustomerServed(int money, float timeLeft);
  void NotifyCustomerLeftHungry() { servedCustomers.push_back({}); }
};

/// Makes up a day.
struct WaveGenerator {
  const Common::Managers::CookingModule& settings;
  int prestige = 1;  // the kitchen's level
  int intensity = 0;
  std::vector<GameProduct*> menu;  // what can be ordered
  std::vector<GameProduct*> news;  // what of it was never ordered before: it comes first
  float patience = 1;              // as many times as long

  Wave GenerateWave() const;

 private:
  int CustomersNumber() const;
  std::vector<CustomerConfig> GenerateCustomers() const;
  BonusGoalInfo GenerateBonusGoal() const;
  float CalculateTimeLimit(int customers) const;
  float CalculateCustomerSpawnTime(int number) const;
};

}  // namespace Cooking
