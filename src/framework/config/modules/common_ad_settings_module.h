/*
 * Declares independent keys for banners and cross-promotion, with no logic that combines them.
 * Each member is called like a function and looks its value up anew, so it follows the settings
 * that are assigned to the module.
 */
#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// General settings of advertisements.
class CommonAdSettingsModule : public ModelModule {
 public:
  const Setting<bool> CanShowSmartBanners{this, "common.ad.settings.admob.smart.banner.size", true};
  const Setting<int> GetCrosspromoHeadersCountLimit{this, "common.crosspromo.headers.count", 10};
  const Setting<bool> IsCrosspromoXButtonEnabled{this, "common.crosspromo.xbutton.enabled", false};
  const Setting<bool> UsesSimplifiedTapjoyTags{this, "common.ad.settings.simplified.tapjoy", false};
  const Setting<int> GetCrosspromoAnimatorIndex{this, "common.crosspromo.animator.index", 0};
};

}  // namespace Common::Managers
