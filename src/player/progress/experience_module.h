#pragma once

#include "framework/config/model_module.h"
#include "player/progress/countables.h"

namespace Common::Managers {

/// How much experience things bring.
class ExperienceModule : public ModelModule {
 public:
  ExperienceModule() {
    for (const auto& [name, item] : NamedValues(Countables())) Declare(KeyFor(item), -1);
  }
  /// Below 0 the scene's own amount counts.
  int GetExperiencePerCount(Countables item) const { return settings().GetInt(KeyFor(item)); }

 private:
  static std::string KeyFor(Countables item) { return "player.experience.per." + KeyPart(item); }
};

}  // namespace Common::Managers
