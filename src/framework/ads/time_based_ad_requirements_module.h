#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Advertisements after some time in the game, with ever longer pauses between them.
class TimeBasedAdRequirementsModule : public ModelModule {
 public:
  explicit TimeBasedAdRequirementsModule(const std::vector<std::string>& contextIds);

  /// One is due after so many seconds of play. Then all that are due count as shown.
  bool HasToShowAdForContext(std::string_view contextId, int timeInGame);
  /// Seconds until the next one; 0 or less when it is due, or never comes.
  int TimeRemainingForContext(std::string_view contextId, int timeInGame) const;
  bool IsEnabled(std::string_view contextId) const;

 private:
  struct Keys {
    std::string firstTime, addition, enabled, adsShown;
  };
  /// None for a context that the module wasn't made for; nothing is ever due there.
  const Keys* Find(std::string_view contextId) const;
  std::int64_t DueTime(const Keys& keys) const;

  Utils::OrderedMap<std::string, Keys> contexts_;
};

}  // namespace Common::Managers
