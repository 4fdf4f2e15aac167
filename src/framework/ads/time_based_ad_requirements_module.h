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
  /// The seconds of play until the next ad in an ad context (see AdsContext). 0 or less if the ad
  /// is due, the context is unknown, or the time of its first ad is set to 0 or less. It doesn't
  /// check IsEnabled.
  int TimeRemainingForContext(std::string_view contextId, int timeInGame) const;
  bool IsEnabled(std::string_view contextId) const;

 private:
  struct Keys {
    std::string firstTime, addition, enabled, adsShown;
  };
  /// Returns the settings keys and store keys of an ad context, or null if `contextId` wasn't
  /// passed to the constructor.
  const Keys* Find(std::string_view contextId) const;
  std::int64_t DueTime(const Keys& keys) const;

  Utils::OrderedMap<std::string, Keys> contexts_;
};

}  // namespace Common::Managers
