#pragma once

#include "framework/ads/global_banner_module.h"
#include "framework/config/model_module.h"

namespace Common::Managers {

/// The ad rule that goes by chance, after a number of sessions and finished levels. Each context
/// has its own settings.
class LevelBasedAdRequirementsModule : public ModelModule {
 public:
  explicit LevelBasedAdRequirementsModule(std::vector<std::string> contextIds)
      : contextIds_(std::move(contextIds)) {
    for (const auto& id : contextIds_) {
      Declare("ad." + id + ".minsessions", 0);
      Declare("ad." + id + ".minlevels", 0);
      Declare("ad." + id + ".levelsdivider", 0);
      Declare("ad." + id + ".probability", 0.0f);
    }
  }

  /// True if an ad is due in that context, such as "title"; the chance is drawn anew at each call.
  bool HasToShowAdForContext(const std::string& contextId, int levelsFinished,
                             int lastPlayedLevelNo) const {
    if (contextIAP().isAdsFree ||
        std::find(contextIds_.begin(), contextIds_.end(), contextId) == contextIds_.end())
      return false;
    int divider = settings().GetInt("ad." + contextId + ".levelsdivider");
    return levelsFinished >= settings().GetInt("ad." + contextId + ".minlevels") &&
           (divider < 2 || lastPlayedLevelNo % divider == 0) &&
           GlobalBannerModule::RequirementsFulfilled(
               settings().GetFloat("ad." + contextId + ".probability"),
               settings().GetInt("ad." + contextId + ".minsessions"));
  }

 private:
  std::vector<std::string> contextIds_;
};

}  // namespace Common::Managers
