#pragma once

#include "common/core/conversions.h"
#include "framework/config/model_module.h"

namespace Common::Managers {

/// The free chest that can be opened again after a while.
class DailyChestSettingsModule : public ModelModule {
 public:
  const Setting<bool> IsEnabled{this, "daily.chest.enabled", true};
  const Setting<int> GetTimeToNextChest{this, "daily.chest.time", 30};  // seconds
  /// Coins in the first chest, the second and so on. The last number is for all that follow.
  std::vector<int> GetPrizes() const {
    std::vector<int> prizes;
    for (auto prize : Split(prizes_(), ';'))
      if (auto coins = ToNumber<int>(prize)) prizes.push_back(*coins);
    return prizes;
  }
  int GetPrize(int counter) const {
    auto prizes = GetPrizes();
    return prizes.empty() ? 0 : prizes[std::clamp<int>(counter, 0, prizes.size() - 1)];
  }
  /// Seconds from the moment it can be opened to the second reminder.
  const Setting<int> GetSecondNotificationDelay{this, "daily.chest.notificationdelay", 10800};

 private:
  const Setting<std::string> prizes_{this, "daily.chest.prizes", "100;200;300;400;500"};
};

}  // namespace Common::Managers
