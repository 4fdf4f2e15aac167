// What a kitchen remembers: its days, money and fame, and what the player has
// bought for it. All is stored as it changes.
#pragma once

#include <string>

namespace Cooking {

class WorkData {
 public:
  /// Whose progress it is; chosen before the kitchen's scene is loaded.
  static inline std::string currentKey = "modes.kitchen";

  int wave() const;  // days that are over
  void SetWave(int wave);
  int money() const;
  void SetMoney(int money);
  /// On the way to the next level.
  float prestige() const;
  /// Goes up through as many levels as it is enough for.
  void SetPrestige(float prestige);
  int prestigeLevel() const;
  void SetPrestigeLevel(int level);
  int prestigeToLevelUp() const;
  int intensity() const;
  void SetIntensity(int intensity);

  int PortionsLeft(const std::string& device, int orElse) const;
  void SetPortionsLeft(const std::string& device, int portions);
  bool IsDeviceUnlocked(const std::string& device) const;
  void UnlockDevice(const std::string& device);
  int GetUpgradeLevel(const std::string& device) const;
  void SetUpgradeLevel(const std::string& device, int level);
  bool WasProductTutorialShown(const std::string& product) const;
  void ProductTutorialShown(const std::string& product);
  /// All boxes were filled for nothing since the last day ended.
  bool RefilledToday() const;
  /// The free coins for an empty purse.
  bool HadCoinsToday() const;
  void GiveCoinsToday(int coins);
  void RefillToday();

 private:
  static std::string Key(const std::string& name);
};

}  // namespace Cooking
