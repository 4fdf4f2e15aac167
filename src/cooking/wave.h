// A wave is one day in the kitchen: its customers, its time limit and its money goal.
#pragma once

#include <vector>

#include "cooking/contracts.h"
#include "cooking/cooking_module.h"

namespace Cooking {

struct Wave {
  std::vector<CustomerConfig> customers;  // in the order they come
  std::vector<CustomerServedInfo> servedCustomers;
  float timeLimit = 0;  // the wave's maximum duration, in seconds
  int moneyCollected = 0;
  float prestigeCollected = 0;
  int happyCustomers = 0;  // have paid; some may still be eating when the time is up
  BonusGoalInfo bonusGoal;
  float timer = 0;   // seconds since the wave began, not counting lessons
  int newLevel = 0;  // the prestige level that this wave reached; 0 if it didn't rise

  bool isDone() const { return servedCustomers.size() >= customers.size() || timer > timeLimit; }
  bool GoalReached() const { return moneyCollected >= bonusGoal.moneyRequired; }
  void NotifyCustomerServed(int money, float timeLeft);
  void NotifyCustomerLeftHungry() { servedCustomers.push_back({}); }
};

/// Generates a random wave from the settings and the kitchen's progress.
struct WaveGenerator {
  const Common::Managers::CookingModule& settings;
  int prestige = 1;  // the kitchen's prestige level
  int intensity = 0;
  std::vector<GameProduct*> menu;       // the dishes that can be ordered
  std::vector<GameProduct*> newDishes;  // the dishes not taught yet; they are ordered first
  float patience = 1;                   // multiplies the customers' waiting time

  Wave GenerateWave() const;

 private:
  int CustomersNumber() const;
  std::vector<CustomerConfig> GenerateCustomers() const;
  BonusGoalInfo GenerateBonusGoal() const;
  float CalculateTimeLimit(int customers) const;
  float CalculateCustomerSpawnTime(int number) const;
};

}  // namespace Cooking
