// The stored progress of a kitchen: days, money, prestige, stock and upgrades. Every setter writes
// to the store at once.
#pragma once

#include <string>

namespace Cooking {

class WorkData {
 public:
  /// Selects which kitchen's progress is used. It is set before the kitchen's scene is loaded.
  static inline std::string currentKey = "modes.kitchen";

  int wave() const;  // the number of finished waves, each of which is one kitchen day
  void SetWave(int wave);
  int money() const;
  void SetMoney(int money);
  /// Returns the prestige collected towards the next level.
  float prestige() const;
  /// Sets the prestige, and turns as much of it into new levels as it can.
  void SetPrestige(float prestige);
  int prestigeLevel() const;
  void SetPrestigeLevel(int level);
  int prestigeToLevelUp() const;
  int intensity() const;
  void SetIntensity(int intensity);

  int PortionsLeft(const std::string& device, int defaultValue) const;
  void SetPortionsLeft(const std::string& device, int portions);
  bool IsDeviceUnlocked(const std::string& device) const;
  void UnlockDevice(const std::string& device);
  int GetUpgradeLevel(const std::string& device) const;
  void SetUpgradeLevel(const std::string& device, int level);
  bool WasProductTutorialShown(const std::string& product) const;
  void ProductTutorialShown(const std::string& product);
  /// True if the free refill of this kitchen day (one wave) has been used.
  bool RefilledToday() const;
  /// True if the player has taken the free coins of this kitchen day (one wave).
  bool HadCoinsToday() const;
  void GiveCoinsToday(int coins);
  void RefillToday();

 private:
  static std::string Key(const std::string& name);
};

}  // namespace Cooking
