#pragma once

#include "framework/config/model_module.h"

/// How players reach those who bring out an edition of the game, which says so in its settings. The
/// menu has a button for each that is there.
class ContactModule : public Common::Managers::ModelModule {
 public:
  const Setting<std::string> GetSupportAddress{this, "support.address", ""};    // of e-mail
  const Setting<std::string> GetPrivacyPolicy{this, "privacy.policy.url", ""};  // a page
};
