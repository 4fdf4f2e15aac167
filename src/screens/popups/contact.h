#pragma once

#include "framework/config/model_module.h"

/// Settings that say how players reach an edition's publisher. A button appears for each one that
/// is set.
class ContactModule : public Common::Managers::ModelModule {
 public:
  const Setting<std::string> GetSupportAddress{this, "support.address", ""};    // an e-mail address
  const Setting<std::string> GetPrivacyPolicy{this, "privacy.policy.url", ""};  // a web address
};
