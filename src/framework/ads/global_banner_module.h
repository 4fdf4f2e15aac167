#pragma once

#include "common/scene/player_session.h"
#include "framework/config/model_module.h"

namespace Common::Managers {

/// The rule for whether screens show an ad banner.
class GlobalBannerModule : public ModelModule {
 public:
  /// True if a banner is to be shown; the chance is drawn anew at each call.
  bool HasToShowGlobalBanner() const {
    return !contextIAP().isAdsFree && RequirementsFulfilled(probability_(), minSessions_());
  }
  /// True with the chance `probability` (0..1), but only once the game has been started more than
  /// `minSessions` times.
  static bool RequirementsFulfilled(float probability, int minSessions) {
    return Utils::PlayerSession::GetSessionNo() > minSessions &&
           engine::Random::Value() <= probability;
  }

 private:
  const Setting<int> minSessions_{this, "global.banner.minsessions", 0};
  const Setting<float> probability_{this, "global.banner.probability", 1};
};

}  // namespace Common::Managers
