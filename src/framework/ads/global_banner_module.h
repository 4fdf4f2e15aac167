#pragma once

#include "common/scene/player_session.h"
#include "framework/config/model_module.h"

namespace Common::Managers {

/// Whether a banner may stay on the screens.
class GlobalBannerModule : public ModelModule {
 public:
  /// Draws anew each time.
  bool HasToShowGlobalBanner() const {
    return !contextIAP().isAdsFree && RequirementsFulfilled(probability_(), minSessions_());
  }
  static bool RequirementsFulfilled(float probability, int minSessions) {
    return Utils::PlayerSession::GetSessionNo() > minSessions &&
           engine::Random::Value() <= probability;
  }

 private:
  const Setting<int> minSessions_{this, "global.banner.minsessions", 0};
  const Setting<float> probability_{this, "global.banner.probability", 1};
};

}  // namespace Common::Managers
