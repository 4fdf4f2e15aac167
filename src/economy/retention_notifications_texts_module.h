#pragma once

#include <array>

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The texts of the notifications that remind a player who has stayed away for 1, 3, 7 or 30 days.
class RetentionNotificationsTextsModule : public ModelModule {
 public:
  static constexpr std::array Days{1, 3, 7, 30};

  RetentionNotificationsTextsModule() {
    for (int days : Days) Declare(KeyFor(days), "");
  }
  const std::string& GetText(int days) const { return settings().GetString(KeyFor(days)); }
  /// Returns the key of the text, which is the same in the settings and in the translations.
  static std::string KeyFor(int days) {
    return "localnotification.retention." + std::to_string(days) + "day";
  }
};

}  // namespace Common::Managers
