#pragma once

#include <array>

#include "framework/config/model_module.h"

namespace Common::Managers {

/// What the reminders say that come when the player was away for some days.
class RetentionNotificationsTextsModule : public ModelModule {
 public:
  static constexpr std::array Days{1, 3, 7, 30};

  RetentionNotificationsTextsModule() {
    for (int days : Days) Declare(KeyFor(days), "");
  }
  const std::string& GetText(int days) const { return settings().GetString(KeyFor(days)); }
  /// Of the setting, and of its translation.
  static std::string KeyFor(int days) {
    return "localnotification.retention." + std::to_string(days) + "day";
  }
};

}  // namespace Common::Managers
