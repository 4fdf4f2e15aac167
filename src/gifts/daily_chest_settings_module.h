#pragma once

#include "common/core/conversions.h"
#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings of the free chest.
class DailyChestSettingsModule : public ModelModule {
 public:
  const Setting<bool> IsEnabled{this, "daily.chest.enabled", true};
  const Setting<int> GetTimeToNextChest{this, "daily.chest.time", 30};  // the cooldown in seconds
  /// The base coins in the first chest, the second and so on, before the chest multiplier. The last
  /// number repeats for all later chests.
  std::vector<int> GetPrizes() const {
    const auto prizes = Numbers(prizes_());
    return prizes.empty() ? Numbers(UsualPrizes) : prizes;
  }
  int GetPrize(int counter) const {
    const auto prizes = GetPrizes();
    return prizes[std::clamp<int>(counter, 0, prizes.size() - 1)];
  }
  /// The seconds from the end of the cooldown to the second notification.
  const Setting<int> GetSecondNotificationDelay{this, "daily.chest.notificationdelay", 10800};

 private:
  static constexpr auto UsualPrizes = "100;200;300;400;500";
  static std::vector<int> Numbers(std::string_view text) {
    std::vector<int> numbers;
    for (auto part : Split(text, ';'))
      if (auto number = ToNumber<int>(part)) numbers.push_back(*number);
    return numbers;
  }
  const Setting<std::string> prizes_{this, "daily.chest.prizes", UsualPrizes};
};

}  // namespace Common::Managers
