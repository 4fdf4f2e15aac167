#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The ad rule that goes by total play time. The gaps between ads grow longer with each ad.
class TimeBasedAdRequirementsModule : public ModelModule {
 public:
  explicit TimeBasedAdRequirementsModule(const std::vector<std::string>& contextIds);

  /// True if an ad is due at `timeInGame` seconds of play. A true answer marks all ads that were
  /// due until then as shown.
  bool HasToShowAdForContext(std::string_view contextId, int timeInGame);
  /// The seconds of play until the context's next ad. 0 or less if it is due, if the context is
  /// unknown, or if its first time is set to 0 or less. It doesn't check IsEnabled.
  int TimeRemainingForContext(std::string_view contextId, int timeInGame) const;
  bool IsEnabled(std::string_view contextId) const;

 private:
  struct Keys {
    std::string firstTime, addition, enabled, adsShown;
  };
  /// Returns a context's settings and store keys, or null if it wasn't passed to the constructor.
  const Keys* Find(std::string_view contextId) const;
  std::int64_t DueTime(const Keys& keys) const;

  Utils::OrderedMap<std::string, Keys> contexts_;
};

}  // namespace Common::Managers
