#pragma once

#include "framework/ads/global_banner_module.h"

namespace Common::Managers {

/// Decides whether to show an ad by the session number and by chance alone. The game doesn't
/// register this module. It uses the same settings keys as LevelBasedAdRequirementsModule, so give
/// it different context ids (ad placements).
class SimpleAdRequirementsModule : public ModelModule {
 public:
  explicit SimpleAdRequirementsModule(std::vector<std::string> contextIds)
      : contextIds_(std::move(contextIds)) {
    for (const auto& id : contextIds_) {
      Declare("ad." + id + ".minsessions", 0);
      Declare("ad." + id + ".probability", 0.0f);
    }
  }

  /// True if an ad is due at the ad placement `contextId`; the chance is drawn anew at each call.
  /// It doesn't check whether the player has removed the ads.
  bool HasToShowAdForContext(const std::string& contextId) const {
    return std::ranges::count(contextIds_, contextId) > 0 &&
           GlobalBannerModule::RequirementsFulfilled(
               settings().GetFloat("ad." + contextId + ".probability"),
               settings().GetInt("ad." + contextId + ".minsessions"));
  }

 private:
  std::vector<std::string> contextIds_;
};

}  // namespace Common::Managers
