#pragma once

#include "framework/config/model_module.h"
#include "player/progress/countables.h"

namespace Common::Managers {

/// Settings for the experience that each counted action gives.
class ExperienceModule : public ModelModule {
 public:
  ExperienceModule() {
    for (const auto& [name, item] : NamedValues(Countables())) Declare(KeyFor(item), -1);
  }
  /// The experience for one action. A negative value keeps the amount set on the ProgressCounter.
  int GetExperiencePerCount(Countables item) const { return settings().GetInt(KeyFor(item)); }

 private:
  static std::string KeyFor(Countables item) { return "player.experience.per." + KeyPart(item); }
};

}  // namespace Common::Managers
